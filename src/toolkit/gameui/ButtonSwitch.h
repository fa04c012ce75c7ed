#pragma once

#include "toolkit/gameui/Toggle.h"

namespace gameui {

// A switch with one picture for each look. It changes as soon as it is pressed, and goes back when the finger
// leaves it or something else takes the touch.
class ButtonSwitch : public Toggle {
public:
    using Toggle::Toggle;

protected:
    void press() override;
    void release() override;
    void tap() override { pressed_ = false; }
    void showState() override;
    void showEnabled() override;

private:
    void show(std::string_view look);
    bool pressed_ = false; // changed, but nobody knows yet
};

} // namespace gameui
