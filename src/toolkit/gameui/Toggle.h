#pragma once

#include "toolkit/gameui/Symbols.h"

namespace gameui {

// What check boxes and push switches share: a state that a tap changes. Every one can be touched and starts
// checked, whatever its layout says; screens set what they want. Its events are published under its name with
// "_evOn" and "_evOff".
class Toggle : public UIBase {
public:
    Toggle(UIBase& father, DescriptionPtr data, const Symbols& symbols);
    void toNode(const Selectors& selectors, RtAgent& agent) override;

    const std::shared_ptr<ControlEvent> evOn = std::make_shared<ControlEvent>();
    const std::shared_ptr<ControlEvent> evOff = std::make_shared<ControlEvent>();
    Event<> evDisabledTouch;

    bool checkedState() const { return checked_; }
    void setState(bool checked);    // no event
    void changeState(bool checked); // tells, when it is a change, and shows it after that

    bool enabled() const { return enabled_; }
    void setEnable() { setEnabled(true); }
    void setDisable() { setEnabled(false); }
    void setEnabled(bool enabled);
    void setSelectedBrightness(double alpha = 2) { downAlpha_ = alpha; } // while pressed

protected:
    // Only while enabled.
    virtual void press() = 0;
    virtual void release() = 0;
    virtual void showState() = 0;
    virtual void showEnabled() = 0;
    // Of several presentations only one; without it, what is shown stays.
    void showOne(std::initializer_list<const char*> looks, std::string_view look);

    bool checked_ = true, enabled_ = true;

private:
    void tell(const ui::Tap* tap);
    Maybe downAlpha_;
    Listeners listeners_;
};

} // namespace gameui
