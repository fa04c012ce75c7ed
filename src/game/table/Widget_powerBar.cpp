#include "game/table/Widget_powerBar.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/table/game_numerica.h"
#include "host/App.h"
#include "physics/Table.h"
#include "shell/GameDirector.h"
#include "shell/formula.h"

using game_numerica::maxLen;

BarAction::BarAction(const std::string& layoutKey, const std::string& clips, const gameui::Symbols& symbols,
                     Side side)
    : action_(own<GameAction>(layoutKey, symbols)),
      clips_(clips + (side == Side::left ? "_left" : "_right")) {
    waitBar();
}

void BarAction::go(Pose pose) {
    constexpr const char* ways[3][3] = {
        {"", "_wait", "_show"}, {"_leave", "", "_wake"}, {"_off", "_rest", ""}};
    const std::string way = ways[int(std::exchange(pose_, pose))][int(pose)];
    if (!way.empty()) action_->play(clips_ + way);
}

Widget_powerBar::Widget_powerBar(RtAgent& owner, UIBase& father, Side side)
    : GameWidget(owner, "unit_powerBar", father),
      barAction("unit_powerBar", "act_powerbar", symbols, side),
      home_(symbols["cont_powerBar_cue"].getPosition().y) {
    symbols["cut_powerBar_cue"].addCut();
    for (const std::string name : {"btn_powerBar_chg_cue", "btn_powerBar_chg_cue_vip"}) {
        if (side == Side::right) symbols[name].setRotation(-std::numbers::pi / 2);
        listeners_ += selectors.listen(name + "_evTapped",
                                       [this] { the<GameDirector>().moudle("cueChange", {system_}); });
    }
    UIBase& area = symbols["slide_powerBar_cue"];
    ui::TouchNodePtr touch = ui::getOrRegisterNode(rtAgent, *area.getNode());
    touch->withShape(ui::Rect(area.getLocalRect()));
    press_ = ui::FreePress(*touch, {.down =
                                        [this](auto& finger) {
                                            if (!isCanForce_) return press_.cancel();
                                            start_ = yOf(finger);
                                            symbols["spi_powerBar_mask"].hide();
                                            evTouchDown(force_);
                                        },
                                    .move =
                                        [this](auto& finger) {
                                            const int force = forceAt(finger);
                                            if (told_ == force) return;
                                            told_ = force;
                                            evTouching(force);
                                        },
                                    .up =
                                        [this](auto& finger) {
                                            symbols["spi_powerBar_mask"].show();
                                            told_.reset();
                                            evTouchUp(finger.cancelled() ? 0 : forceAt(finger));
                                        }});
    setVipShow(false);
    updateView(0);
}

double Widget_powerBar::yOf(const ui::TouchEvent& finger) const {
    return symbols["cut_powerBar_cue"].getNode()->screenToLocal({finger.x, finger.y}).y;
}

int Widget_powerBar::forceAt(const ui::TouchEvent& finger) const {
    const double pull = std::clamp(yOf(finger) - start_, 0.0, maxLen);
    return formula::forceOfPower(std::floor(pull * 99 / maxLen));
}

void Widget_powerBar::setVipShow(bool vip) {
    symbols["spi_powerBar_vip_bg"].setVisible(vip);
    symbols["btn_powerBar_chg_cue_vip"].setVisible(vip);
    symbols["spi_powerBar_bg"].setVisible(!vip);
    symbols["btn_powerBar_chg_cue"].setVisible(!vip);
}

void Widget_powerBar::setChangeCueBtnState(bool on) {
    for (const char* name : {"btn_powerBar_chg_cue", "btn_powerBar_chg_cue_vip"}) {
        symbols.button(name).setEnabled(on);
        symbols[name].setAlpha(on ? 1 : 0.3);
    }
}

void Widget_powerBar::setCue(const CuePictures& pictures) {
    DisplayNode& node = *symbols["cont_powerBar_cue"].getNode();
    while (!node.children().empty()) node.children().back()->remove();
    pictures.cue.create(node, rtAgent);
}

void Widget_powerBar::updateView(double force) {
    force_ = static_cast<int>(force);
    symbols["cont_powerBar_cue"].setPosition({}, home_ + force / T_PHYSICS::HIT_MAX * maxLen);
    const int power = formula::powerOfForce(force);
    symbols.label("fnt_powerBar_num").setText(power >= game_numerica::limitForce ? Record(power) : Record());
}

void Widget_powerBar::setIsCanForce(bool on) {
    isCanForce_ = on;
    if (on || !press_.pressed()) return;
    press_.cancel(); // else an old pull would shoot in a later turn
    symbols["spi_powerBar_mask"].show();
}

void Widget_powerBar::arrowShow() {
    if (guide_) return;
    guide_ = own<GameAction>("act_guideArrow", symbols["nod_powerBar_act_arrow"]);
    guide_->timeline().repeatAction("act_guideArrow");
}
void Widget_powerBar::arrowHide() {
    guide_.reset();
}
