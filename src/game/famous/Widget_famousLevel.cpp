#include "game/famous/Widget_famousLevel.h"

#include <map>

#include "game/famous/Config_famous.h"
#include "shell/publicFuncs.h"

namespace {

// Levels that rack the same number of balls look alike.
void addPart(RtAgent& agent, UIBase& place, int level) {
    static const std::map<int, int> parts{{6, 1}, {9, 2}, {10, 3}, {15, 4}, {0, 5}};
    const int balls = Config_famous::getStageData(Config_famous::levelID(1, level)).balls;
    publicFuncs::createOneImgWithPlist(agent, place, "res://ani/asset/main/spi/main_01.plist",
                                       "img_famous_part_" + std::to_string(parts.at(balls)) + ".png");
}

} // namespace

Action_levelFX::Action_levelFX(UIBase& father, int level) : GameAction("act_famousFX", father) {
    for (const char* place : {"cont_famousFX_icon_1", "cont_famousFX_icon_2"})
        addPart(rtAgent, symbols[place], level);
}

void Action_levelFX::newLevelFX(std::function<void()> done) {
    play("act_famousFX_new", [this, done = std::move(done)] {
        selectedFX();
        if (done) done();
    });
}

void Action_levelFX::selectedFX() {
    timeline().repeatAction("act_famousFX_slt");
}

Widget_famousLevel::Widget_famousLevel(RtAgent& owner, UIBase& father, int level)
    : GameWidget(owner, "slt_famous", father),
      level_(level),
      fx_(own<Action_levelFX>(symbols["cont_famous_act_famousFX"], level)) {
    addPart(rtAgent, symbols["cont_famous_icon"], level);
    symbols.label("fnt_famous_num").setText(level);
    listeners_ += selectors.listen("btn_famous_normal_evTapped", [this] { evSelect(level_, tipsID_); });
    setLocked();
}

void Widget_famousLevel::enter(const char* state) {
    tipsID_ = state;
    symbols["spi_famous_lock_normal"].setVisible(tipsID_ == locked);
    symbols["spi_famous_done_normal"].setVisible(tipsID_ == passed);
    symbols["fnt_famous_score_normal"].setVisible(tipsID_ == selected || tipsID_ == counting);
    symbols["cont_famous_act_famousFX"].setVisible(tipsID_ == selected);
}

void Widget_famousLevel::setLevelSate(int currentLevel) {
    level_<currentLevel ? setPassed() : level_> currentLevel ? setLocked() : setSelected();
}

void Widget_famousLevel::setSelected() {
    enter(selected);
    fx_->selectedFX();
    setScore();
}

void Widget_famousLevel::setNewLevel() {
    symbols["cont_famous_act_famousFX"].show();
    fx_->newLevelFX();
}

void Widget_famousLevel::setScore(double score) {
    symbols.label("fnt_famous_score_normal").setText(score);
}
