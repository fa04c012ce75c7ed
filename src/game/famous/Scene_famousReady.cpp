#include "game/famous/Scene_famousReady.h"

#include <fmt/format.h>

#include <array>
#include <utility>

#include "game/ready/rules.h"
#include "toolkit/effects/transition.h"

namespace {
constexpr int lifeHoles = 7;
constexpr double comingTime = 0.25;
constexpr std::array progress = {"area_mainFamous", "area_citySelect"};
} // namespace

Scene_famousReady::Scene_famousReady() : Scene_ready({"CSD_mainFamous", "CSD_citySelect"}) {
    citysLogic = own<Logic_generalCitys>(symbols, selectors);
    boxAction = own<Action_famousBox>(symbols["cont_act_treasure"]);
    boxBarAction = own<Action_famousBoxBar>(symbols["cont_act_treasureBar"]);
    for (int i = 1; i < FamousLevels::boxesOfCity; ++i)
        boxLightGroups.push_back(
            own<Action_famousBoxLight>(symbols[fmt::format("cont_act_treasure_light_{:02}", i)], i));
    symbols.list("hor_mainFamous_slt_famous")
        .createList(
            [this](UIBase& cell, int level) {
                auto& button = levelGroups.emplace_back(own<Widget_famousLevel>(rtAgent, cell, level));
                listeners_ += button->evSelect.add(
                    [this](int tapped, const std::string& tips) { evLevel(tapped, tips); });
                return button.get();
            },
            FamousLevels::levelsOfCity);
    lifes_ = own<Widget_titleBallBg>(rtAgent, symbols["cont_mainFamous_unit_titleBallBg"]);
    lifes_->initTargetHoles(lifeHoles);

    listeners_ += selectors.listen("btn_mainFamous_treasure_evTapped", [this] { evGetBox(boxTips_); });
    listeners_ += selectors.listen("btn_mainFamous_reset_evTapped", [this] { evReset(resetTips_); });
    listeners_ += selectors.listen("swh_mainFamous_info_evOff", [this] { levelOrInfoShow(true); });
    listeners_ += selectors.listen("swh_mainFamous_info_evOn", [this] { levelOrInfoShow(false); });
}

void Scene_famousReady::hideProgress() {
    for (const char* area : progress) symbols[area].hide();
}

void Scene_famousReady::showProgress() {
    for (const char* area : progress) {
        symbols[area].show();
        transition::change(rtAgent, comingTime, 0, 1,
                           [this, area](double alpha) { symbols[area].setAlpha(alpha); });
    }
}

void Scene_famousReady::setLife(int lives) {
    lifes_->initLifeBalls(lives);
}

void Scene_famousReady::setBoxState(FamousLevels::BoxState state) {
    struct Words {
        const char *tips, *hint;
    };
    constexpr Words words[] = {{toasts::chestLater, "得分越高，宝箱越好"},
                               {"", "|cfff6c453点一下，打开宝箱"},
                               {toasts::claimed, "这座城市通关了"}};
    const auto& [tips, hint] = words[size_t(state)];
    boxTips_ = tips;
    symbols.label("txt_mainFamous_treasure").setText(hint);
}

void Scene_famousReady::initBoxLight(int count) {
    for (int i = 0; i < int(boxLightGroups.size()); ++i)
        i < count ? boxLightGroups[size_t(i)]->appear() : boxLightGroups[size_t(i)]->disappear();
}

void Scene_famousReady::setLevelPosition(int level) {
    symbols.list("hor_mainFamous_slt_famous").setContainerPosition(level);
}

void Scene_famousReady::levelOrInfoShow(bool info) {
    symbols["area_mainFamous_is"].setVisible(info);
    symbols["hor_mainFamous_slt_famous"].setVisible(!info);
}

void Scene_famousReady::setRuleInfo(const std::string& text) {
    showRules(symbols, "mainFamous", text);
}

void Scene_famousReady::setResetState(bool possible) {
    resetTips_ = possible ? "" : toasts::noResets;
    resetFX_.reset();
    if (!possible) return;
    resetFX_ = own<Action_famousResetFX>(symbols["cont_mainFamous_reset_act"]);
    resetFX_->showFX();
}
