#include "game/ladder/Widget_ladderReward.h"

#include <algorithm>

namespace {

constexpr int mostStars = 60; // of all levels below the top

std::string percent(double value) {
    return numberText(value) + "%";
}

} // namespace

Widget_ladderReward::Widget_ladderReward(RtAgent& owner, UIBase& father)
    : GameWidget(owner, "unit_ladderReward", father) {
    last_ = own<Widget_ladderSlt>(rtAgent, symbols["cont_ladderReward_1_slt_ladder"]);
    current_ = own<Widget_ladderSlt>(rtAgent, symbols["cont_ladderReward_4_slt_ladder"]);
    box_ = own<Action_famousBox>(symbols["cont_ladderReward_2_act_treasure"]);
    listeners_ += selectors.listen("btn_ladderReward_2_get_evTapped", [this] { evGet(); });
}

void Widget_ladderReward::fillLabel(const char* name, const std::vector<Record>& values) {
    auto& label = symbols.label(name);
    label.setText(fill(label.getText(), values));
}

void Widget_ladderReward::initLastLadderInfo(const LadderInfo& info) {
    const LadderLevel& level = Config_ladder::getLadderLVData(info.lv);
    last_->setSurface(info);
    fillLabel("txt_ladderReward_1_desc_2", {percent(info.count)});
    fillLabel("txt_ladderReward_2_desc_1", {level.name, level.boxLv + 1});
    box_->setBox(level.boxLv);
    const int stars = std::min(mostStars, info.starNum);
    symbols.label("fnt_ladderReward_3_level").setText(stars);
    fillLabel("txt_ladderReward_3_desc_2", {stars});
}

void Widget_ladderReward::initCurLadderInfo(const LadderInfo& info) {
    current_->setSurface(info);
    fillLabel("txt_ladderReward_4_desc_2", {percent(info.count)});
}

void Widget_ladderReward::changeSurface(int page) {
    symbols["area_ladderReward_" + std::to_string(page_)].hide();
    symbols["area_ladderReward_" + std::to_string(page)].show();
    page_ = page;
}

void Widget_ladderReward::setRewardBtnState(bool enabled) {
    symbols.button("btn_ladderReward_2_get").setEnabled(enabled);
}
