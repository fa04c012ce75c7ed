#include "shell/GameScene.h"

#include <stdexcept>

#include "host/App.h"
#include "launcher/bestFit.h"
#include "shell/GameAudio.h"
#include "shell/GameConfig.h"
#include "shell/GameDirector.h"
#include "toolkit/gameui/CCSRoot.h"

namespace {
// Sets whether nested layouts are built, and sets it back whatever happens.
class BuildInner {
public:
    explicit BuildInner(bool on) { gameui::setAutoCreateInnerCCS(on); }
    ~BuildInner() { gameui::setAutoCreateInnerCCS(before_); }

private:
    const bool before_ = gameui::getAutoCreateInnerCCS();
};
} // namespace

GameScene::GameScene(const std::string& layoutKey, Inner inner)
    : GameLayout(the<GameDirector>().getRtAgent("scene"), layoutKey) {
    BuildInner scope(inner == Inner::now);
    rootNode = gameui::newCCSScene(rtAgent, layoutUri(layoutKey), symbols, selectors,
                                   the<GameDirector>().getStagePtr("scene"));
    bestFit::fitScene(symbols);
    addAutoSound(selectors);
    const Record& music = GameConfig::readTemplate("data.programData.audio.music_scene_bg")[layoutKey];
    if (music) the<GameAudio>().playBgMusic(music[1].text(), music[2].number(100));
}

void GameScene::createInner(std::string_view name) {
    gameui::Selectors controls;
    if (!symbols.get<gameui::CCSRoot>(name).createCCS(symbols, controls)) return;
    bestFit::fitScene(symbols);
    addAutoSound(controls);
    selectors.addAll(controls);
}

void GameScene::addAutoSound(const gameui::Selectors& controls) {
    GameLayout::addAutoSound({"sound_scene_bt", "========播放场景按钮音效========="}, controls);
}

void GameScene::changeState(const std::string& state) {
    const std::string old = state_;
    state_ = state;
    Continue leave = rtAgent.guard([this, old] {
        evLeaveState(old);
        evPreState(state_, rtAgent.guard([this] { evEnterState(state_); }));
    });
    evPostState(old, leave);
    evChangeState(old, state);
}

const std::string& GameScene::getPlistUri(const std::string& sheet) {
    const std::string* uri =
        GameConfig::readTemplate("data.programData.general.dynamicPlistList")[sheet].textIf();
    if (!uri) throw std::logic_error("序列:" + sheet + "不存在！");
    return *uri;
}
