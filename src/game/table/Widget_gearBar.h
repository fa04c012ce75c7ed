#pragma once

#include <string>

#include "game/table/Logic_gameAim.h"
#include "game/table/Widget_powerBar.h"
#include "toolkit/display/CycledScroll.h"

// A ridged wheel at the edge that turns the aim in fine steps.
class Widget_gearBar : public GameWidget {
public:
    Widget_gearBar(RtAgent& owner, UIBase& father, Side side, Logic_gameAim& aim);

    Event<const ui::TouchEvent&> evTouchDown, evTouching, evTouchUp;

    void setVipShow(bool vip);
    void setSystem(std::string name) { system_ = std::move(name); }
    void setIsCanGear(bool on);
    bool getIsCanGear() const { return isCanGear_; }
    void show();
    void hide() { barAction.hideBar(); }
    void hideForever();

    BarAction barAction;

private:
    double yOf(const ui::TouchEvent& finger) const;
    void roll(const ui::TouchEvent& finger);

    Logic_gameAim& aim_;
    ui::FreePress press_;
    std::shared_ptr<CycledScroll> wheel_;
    double start_ = 0, gearPos_ = 0;
    bool isCanGear_ = false, isForever_ = false;
    std::string system_;
};
