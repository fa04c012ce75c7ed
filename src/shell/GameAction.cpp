/*
 * Plays the clips of a layout and the sounds that the configuration ties to their frames. One
 * constructor builds the layout under a father, the other takes a copy of its owner's symbols and
 * leaves rootNode empty. Both end in `start`, which makes the action, enters it in LivingActions
 * and listens to its frames. That list holds plain pointers to actions that are owned here, so
 * `remove` strikes out the entry before it lets the action go.
 */
#include "shell/GameAction.h"

#include <cstdio>
#include <map>
#include <utility>

#include "host/Loop.h"
#include "shell/GameAudio.h"
#include "shell/GameConfig.h"
#include "shell/GameDirector.h"
#include "shell/GameLayout.h"
#include "shell/standing.h"

namespace {
struct LivingActions {
    std::map<std::string, gameui::Action*> actions;
    int counter = 0;
    std::pair<std::string, int> heard{"", 0}; // the last sound, and in which frame
};
// One clip goes while the next one comes: a sound that both have is heard once.
void sound(const std::string& name) {
    // The same name in the same frame is dropped: asked for twice in frame 120 it plays once, and
    // in frame 121 it plays again.
    std::pair now(name, the<Loop>().frame());
    if (std::exchange(theOrNew<LivingActions>().heard, now) != now) the<GameAudio>().playOneSound(name);
}
// Of the layout that has these widgets.
RtAgent& agentOf(const gameui::Symbols& symbols) {
    // The first widget decides; symbols without a widget fall back on the agent of the "action"
    // layer.
    RtAgent* agent = nullptr;
    symbols.each([&](const std::string&, UIBase& widget) {
        if (!agent) agent = &widget.getRtAgent();
    });
    return agent ? *agent : the<GameDirector>().getRtAgent("action");
}

} // namespace

void GameAction::clearActions() {
    // The list is taken out whole first, so the loop doesn't run over a map that an erase could
    // change meanwhile.
    for (auto& [index, action] : std::exchange(theOrNew<LivingActions>(), {}).actions) action->remove();
}

void GameAction::printActionList() {
    std::puts("::::::PrintActionList:::::");
    for (auto& [index, action] : theOrNew<LivingActions>().actions) std::printf("%s\n", index.c_str());
}

GameAction::GameAction(const std::string& layoutKey, UIBase& father)
    : rtAgent(father.getRtAgent(), layoutKey) {
    // This fills the symbols, so it has to come before `start`, which hands them to the action.
    rootNode = gameui::newCCSNode(rtAgent, &father, layoutUri(layoutKey), symbols, selectors);
    start(layoutKey);
}

GameAction::GameAction(const std::string& layoutKey, const gameui::Symbols& owners)
    : symbols(owners), rtAgent(agentOf(owners), layoutKey) {
    start(layoutKey);
}

void GameAction::start(const std::string& layoutKey) {
    action = own<gameui::Action>(rtAgent, layoutUri(layoutKey), symbols);
    // The counter tells apart two animations of one layout, such as "main_0" and "main_1".
    index_ = layoutKey + "_" + std::to_string(theOrNew<LivingActions>().counter++);
    theOrNew<LivingActions>().actions[index_] = action.get();
    const Record& sounds = GameConfig::readTemplate("data.programData.audio.sound_action_frame")[layoutKey];
    if (!sounds) return;
    // The listener keeps a reference into the template, which relies on templates staying for the
    // life of the program. Frames without a text in the table are silent.
    action->evFrame.always([&sounds](int frame) {
        if (const std::string* name = sounds[frame].textIf()) sound(*name);
    });
}

void GameAction::remove() {
    theOrNew<LivingActions>().actions.erase(index_);
    rootNode.reset();
    action.reset();
    rtAgent.remove();
    // Comes last: nothing of this object is touched after it.
    letGo(*this);
}

void GameAction::setPosition(UIBase::Maybe x, UIBase::Maybe y) {
    if (rootNode) rootNode->setPosition(x, y);
}
void GameAction::setScale(UIBase::Maybe sx, UIBase::Maybe sy) {
    if (rootNode) rootNode->setScale(sx, sy);
}
void GameAction::show() {
    if (rootNode) rootNode->show();
}
void GameAction::hide() {
    if (rootNode) rootNode->hide();
}
Size GameAction::getSize() const {
    UIBase* space = symbols.find("item_space");
    return space ? space->getSize() : Size();
}
