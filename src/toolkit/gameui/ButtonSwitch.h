#pragma once

#include "toolkit/gameui/Toggle.h"

namespace gameui {

// A switch with one picture for each look. It changes as soon as it is pressed, and goes back when the finger
// leaves it.
class ButtonSwitch : public Toggle {
public:
    using Toggle::Toggle;

protected:
    void press() override;
    void release() override;
    void tap() override;
    void showRest() override;

private:
    bool pressed_ = false; // changed, but not told yet
};

} // namespace gameui
