/*
 * Gives scenes, widgets and dialogs their common base: the document of a key, button sounds, touch
 * control, pictures of their own and an orderly end. The constructor makes only the agent. A
 * subclass has to set rootNode, and until then `removed` is true and `root` can't be used.
 */
#include "shell/GameLayout.h"

#include <cstdio>
#include <stdexcept>

#include "shell/GameAudio.h"
#include "shell/GameConfig.h"
#include "shell/hotLoading.h"
#include "shell/standing.h"
#include "toolkit/ui/Node.h"

const std::string& layoutUri(std::string_view key) {
    const std::string* uri = GameConfig::readTemplate("data.programData.general.CCSList")[key].textIf();
    if (!uri) throw std::logic_error("not in the layout list: " + std::string(key));
    return *uri;
}

// The agent takes its name from ccsName, since layoutKey has been moved from; ccsName must
// therefore stay declared before rtAgent.
GameLayout::GameLayout(RtAgent& owner, std::string layoutKey)
    : ccsName(std::move(layoutKey)), rtAgent(owner, ccsName) {}

void GameLayout::remove() {
    // Listeners go first: a dialog listens to the end of this very agent, and would otherwise be
    // removed again from within its removal.
    listeners_.clear();
    rootNode.reset();
    rtAgent.remove();
    letGo(*this);
}

void GameLayout::addAutoSound(const SoundMap& map, const gameui::Selectors& controls) {
    // The map's name picks the table and ccsName the row, whose fields pair a control's name with
    // a sound file.
    const Record& sounds =
        GameConfig::readTemplate(std::string("data.programData.audio.") + map.name)[ccsName];
    for (const Record::Field& field : sounds.fields()) {
        const auto event = controls.find(field.name());
        if (!event) continue;
        // Key and sound are copied, as the listener outlives the loop. The note is kept as a bare
        // pointer, so it should be a string literal.
        event->always([key = field.name(), sound = field.value.text(),
                       note = map.note](const gameui::Touched& touched) {
            if (!touched.tap) return; // the program has turned a switch
            std::printf("%s %s %s\n", note, key.c_str(), sound.c_str());
            the<GameAudio>().playOneSound(sound);
        });
    }
}

void GameLayout::lockUI() {
    root().touchNode()->disable();
}
void GameLayout::unlockUI() {
    root().touchNode()->enable();
}

void GameLayout::setModel() {
    root().touchNode()->withShape(ui::ScreenMask()).catchTouch().catchDrag().catchTap();
}

void GameLayout::dynamicAddImg(const std::string& uri, std::function<void()> done) {
    imgUris_.push_back(uri);
    // An empty `done` is passed on unwrapped, so that it still reads as empty.
    hotLoading::loadOneRes(uri, done ? rtAgent.guard(std::move(done)) : std::move(done));
}

void GameLayout::releaseAllDynamicAddImgs() {
    for (const std::string& uri : imgUris_) hotLoading::releaseOneRes(uri);
}
