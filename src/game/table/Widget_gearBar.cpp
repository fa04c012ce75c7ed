#include "game/table/Widget_gearBar.h"

#include "host/App.h"
#include "host/Texture.h"
#include "session/analysismanager.h"

Widget_gearBar::Widget_gearBar(RtAgent& owner, UIBase& father, Side side, Logic_gameAim& aim)
    : GameWidget(owner, "unit_gearBar", father),
      barAction("unit_gearBar", "act_gearbar", symbols, side),
      aim_(aim) {
    symbols["cut_gearBar"].addCut();
    UIBase& area = symbols["slide_gearBar"];
    ui::TouchNodePtr touch = ui::getOrRegisterNode(rtAgent, *area.getNode());
    touch->withShape(ui::Rect(area.getLocalRect()));
    press_ = ui::FreePress(*touch, {.down =
                                        [this](auto& finger) {
                                            if (!isCanGear_) return press_.cancel();
                                            aim_.setLineWidth(8);
                                            start_ = yOf(finger);
                                            evTouchDown(finger);
                                            analysismanager::log("custom_usedChangeCue", system_);
                                        },
                                    .move = [this](auto& finger) { roll(finger); },
                                    .up =
                                        [this](auto& finger) {
                                            aim_.setLineWidth();
                                            roll(finger);
                                            evTouchUp(finger);
                                        }});
    setVipShow(false);
}

double Widget_gearBar::yOf(const ui::TouchEvent& finger) const {
    return symbols["slide_gearBar"].getNode()->screenToLocal({finger.x, finger.y}).y;
}

void Widget_gearBar::roll(const ui::TouchEvent& finger) {
    const double y = yOf(finger);
    if (y == start_) return;
    gearPos_ += y - start_;
    start_ = y;
    wheel_->setTextureCoord(0, -gearPos_);
    evTouching(finger);
}

void Widget_gearBar::setVipShow(bool vip) {
    symbols["cont_gearBar_vip"].setVisible(vip);
    symbols["cont_gearBar_common"].setVisible(!vip);
    if (wheel_) wheel_->remove();
    wheel_ = symbols["cont_gearBar_slt_gear"].getNode()->add<CycledScroll>(
        the<Textures>().get(vip ? "res://ani/asset/game/img/img_game_gearbar_vip.png"
                                : "res://ani/asset/game/img/img_game_gearbar.png"),
        symbols["cut_gearBar"].getSize());
}

void Widget_gearBar::setIsCanGear(bool on) {
    isCanGear_ = on;
    if (on || !press_.pressed()) return;
    press_.cancel();
    aim_.setLineWidth();
}

void Widget_gearBar::show() {
    if (!isForever_) barAction.showBar();
}

void Widget_gearBar::hideForever() {
    isForever_ = true;
    root().hide();
}
