#pragma once

#include "toolkit/gameui/Symbols.h"

namespace gameui {

// What check boxes and push switches share: a state that a tap changes. Every one starts checked, whatever
// its layout says; screens set what they want. evOn and evOff are published under the name and "_evOn",
// "_evOff".
class Toggle : public UIBase {
public:
    using UIBase::UIBase;
    void toNode(const Selectors& selectors, RtAgent& agent) override;

    const std::shared_ptr<ControlEvent> evOn = std::make_shared<ControlEvent>();
    const std::shared_ptr<ControlEvent> evOff = std::make_shared<ControlEvent>();
    Event<> evDisabledTouch;

    bool checkedState() const { return checked_; }
    void setState(bool checked);    // no event
    void changeState(bool checked); // tells, when it is a change, and shows it after that

    bool enabled() const { return enabled_; }
    void setEnable();
    void setDisable();
    void setSelectedBrightness(double alpha = 2) { downAlpha_ = alpha; } // while pressed

protected:
    virtual void press() = 0;
    virtual void release() = 0;
    virtual void tap() {}        // before the event
    virtual void showRest() = 0; // the look of the state, enabled or not
    void showOnly(const char* look);
    void tell(const ui::Tap* tap);

    bool checked_ = true, enabled_ = true;
    Maybe downAlpha_;

private:
    Listeners listeners_;
};

} // namespace gameui
