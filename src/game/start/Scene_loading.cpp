/*
 * Fills the loading bar from a tick that runs once for an entry, while a timer puts up another
 * randomly picked tip at each interval.
 */
#include "game/start/Scene_loading.h"

#include <memory>

#include "toolkit/core/algorithm.h"

Scene_loading::Scene_loading() : GameScene("scene_loading") {
    setInfo("0%", 0.15, 60);
    startTips();
}

void Scene_loading::setInfo(const std::string& text, double bar, double glowWidth) {
    symbols.label("txt_loading_num").setText(text);
    symbols.bar("nbar_loading").setPercent(bar);
    symbols["sbar_loading"].setSize(glowWidth, {});
}

void Scene_loading::startTips() {
    const Config_loading::Tips tips = Config_loading::getTipsList();
    if (tips.desc.empty()) return;
    auto show = [this, tips] { symbols.label("txt_loading_tips").setText(randomItem(tips.desc)); };
    show();
    rtAgent.interval(tips.delayTime, show);
}

// Every stage of the preload has a copy of the tick; they count together.
loadingLogic::Tick Scene_loading::progress(size_t total) {
    return rtAgent.guard([this, total, done = std::make_shared<size_t>(0)] {
        // The bar runs from 0.15 up to 0.95. With 5 of 20 entries the part is 0.25, which gives
        // "25%", a bar at 0.35 and a glow 116 wide.
        const double part = static_cast<double>(++*done) / static_cast<double>(total);
        setInfo(std::to_string(100 * *done / total) + "%", 0.15 + 0.8 * part, 60 + 224 * part);
    });
}
