#include "game/master/levelButtons.h"

#include <fmt/format.h>

#include "shell/publicFuncs.h"

namespace {

std::shared_ptr<::Sprite> addPicture(RtAgent& agent, UIBase& place, const std::string& frame) {
    return publicFuncs::createOneImgWithPlist(agent, place, "res://ani/asset/main/spi/main_01.plist", frame);
}

} // namespace

Action_levelSelectFX::Action_levelSelectFX(UIBase& father, int city, const std::string& kind)
    : GameAction("act_masterFX", father) {
    addPicture(rtAgent, symbols["cont_masterFX_icon"],
               kind == "big" ? "img_master_ball_bg.png" : fmt::format("img_master_part_{}.png", city));
    action->repeatAction("act_masterFX_" + kind);
}

LevelButton::LevelButton(RtAgent& owner, UIBase& father, int level, const Names& names)
    : GameWidget(owner, names.layout, father), names_(names) {
    listeners_ += selectors.listen(names.button, [this, level] { evSelected(level); });
}

void LevelButton::setState(const State& state) {
    setNormal();
    if (state.city != city_) {
        city_ = state.city;
        if (picture_) picture_->remove();
        picture_ =
            addPicture(rtAgent, symbols[names_.place], names_.picture + std::to_string(city_) + ".png");
    }
    symbols["spi_masterBig_lock"].setVisible(state.locked);
    symbols["spi_masterBig_mine"].setVisible(state.perfect);
    symbols[names_.title].setAlpha(state.locked ? 0.5 : 1);
    symbols[names_.stars].setVisible(!state.locked);
    for (int star = 1; star <= 3; ++star)
        symbols["img_starMasterSmall_" + std::to_string(star)].setVisible(star <= state.stars);
}

void LevelButton::setSelected() {
    chosen_ = own<Action_levelSelectFX>(symbols[names_.fx], city_, names_.kind);
}

Widget_levelSmall::Widget_levelSmall(RtAgent& owner, UIBase& father, int level)
    : LevelButton(owner, father, level,
                  {"slt_masterSmall", "small", "img_master_part_", "cont_masterSmall_part",
                   "fnt_masterSmall_level", "cont_masterSmall_act_masterFX",
                   "cont_masterSmall_unit_starMasterSmall", "btn_masterSmall_select_evTapped"}) {
    symbols.label("fnt_masterSmall_level").setText(level);
}

Widget_levelBig::Widget_levelBig(RtAgent& owner, UIBase& father, int level)
    : LevelButton(owner, father, level,
                  {"slt_masterBig", "big", "img_master_ball_", "cont_masterBig_ball", "cont_masterBig_text",
                   "cont_masterBig_act_masterFX", "cont_masterBig_unit_starMasterSmall",
                   "btn_masterBig_exam_evTapped"}) {
    addPicture(rtAgent, symbols["cont_masterBig_text"],
               fmt::format("img_master_lv_{}.png", level - first + 1));
}
