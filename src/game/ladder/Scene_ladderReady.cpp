#include "game/ladder/Scene_ladderReady.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/ready/rules.h"
#include "shell/publicFuncs.h"
#include "toolkit/ui/Node.h"

namespace {

constexpr const char* boxSheet = "res://ani/asset/main/spi/main_01.plist";

class Widget_ladderTitle : public GameWidget {
public:
    Widget_ladderTitle(RtAgent& owner, UIBase& father) : GameWidget(owner, "unit_ladderTitle", father) {}
};

} // namespace

Scene_ladderReady::Scene_ladderReady() : Scene_ready({"CSD_mainLadder", "CSD_citySelect", "CSD_matching"}) {
    symbols["CSD_matching"].hide();
    symbols["area_matching_ladder"].show();
    for (const char* arrow : {"btn_citySelect_left", "btn_citySelect_right"}) symbols[arrow].hide();

    startWidget = own<Widget_readyStart>(rtAgent, symbols["cont_mainLadder_unit_readyStart"]);
    sltWidget = own<Widget_ladderSlt>(rtAgent, symbols["cont_mainLadder_slt_ladder"]);
    pMatchWidget = own<Widget_ladderMatching>(rtAgent, symbols["cont_matching_unit_matchingLadder_player"]);
    eMatchWidget = own<Widget_ladderMatching>(rtAgent, symbols["cont_matching_unit_matchingLadder_enemy"]);
    band_ = own<Widget_ladderTitle>(rtAgent, symbols["cont_citySelect_act_city"]);
    matchAction_ = own<Action_generalMatch>(symbols);
    titleAction_ = own<Action_generalTitle>(symbols);
    bandAction_ = own<Action_generalCitySelect>(symbols);
    readyAction_ = own<GameAction>("layer_mainLadder", symbols);
    gameui::Label& rate = symbols.label("txt_mainLadder_tips");
    countFormat_ = rate.getText();
    rate.setText({}); // until it is known

    listeners_ += selectors.listen("btn_matching_cancel_evTapped", [this] { evCancel(); });
    auto box = symbols["btn_mainLadder_ladderReward"].touchNode();
    box->catchTouch();
    listeners_ += box->evTouchDown.add([this](auto&...) { showTips(true); });
    listeners_ += box->evTouchUp.add([this](auto&...) { showTips(false); });
}

void Scene_ladderReady::setSurface(const LadderInfo& info) {
    level_ = &Config_ladder::getLadderLVData(info.lv);
    sltWidget->setSurface(info);
    pMatchWidget->setSurface(info);
    symbols.label("txt_mainLadder_tips").setText(fill(countFormat_, {numberText(info.count) + "%"}));
    symbols.label("fnt_mainLadder_win_num").setText(info.winNum);
    symbols.label("fnt_mainLadder_win_num_all").setText(info.totalWinNum);
    symbols.label("txt_mainLadder_winNum").setText(info.starNum);
    symbols.label("txt_mainLadder_nextLv").setText(info.lv > 0 ? "下一级" : "最高级");
    symbols.label("txt_mainLadder_nextLv_name")
        .setText(Config_ladder::getLadderLVData(std::max(0, info.lv - 1)).name);

    const int number = level_->boxLv + 1;
    if (box_) box_->remove();
    box_ = publicFuncs::createOneImgWithPlist(rtAgent, symbols["cont_mainLadder_ladderReward"], boxSheet,
                                              fmt::format("btn_box_{:02}.png", number));
    symbols.label("txt_mainLadder_ladderReward").setText(std::to_string(number) + "号宝箱");
    symbols["s9_mainLadder_rewardTips"].setVisible(info.lv > 0);
    symbols["s9_mainLadder_rewardTips_master"].setVisible(info.lv <= 0);
}

void Scene_ladderReady::showTips(bool on) {
    tips_.reset();
    if (on && level_)
        tips_ = own<Widget_itemTips>(rtAgent, symbols["cont_mainLadder_unit_itemTips"], level_->tips,
                                     level_->tipsSize);
}

void Scene_ladderReady::setDesc(const std::string& text) {
    showRules(symbols, "mainLadder", text);
}

void Scene_ladderReady::toMatching() {
    symbols["btn_matching_cancel"].show();
    bandAction_->up();
    readyAction_->play("mainLadder_out");
    titleAction_->up();
    matchAction_->up();
}

void Scene_ladderReady::toReady() {
    whenRoomIsMade(*readyAction_, [this] {
        bandAction_->down();
        readyAction_->play("mainLadder_in");
        titleAction_->down();
        matchAction_->down();
    });
}

void Scene_ladderReady::infoOrDescShow(bool desc) {
    symbols["area_mainLadder_is_1"].setVisible(!desc);
    symbols["area_mainLadder_is_2"].setVisible(desc);
}
