#include "toolkit/gameui/ButtonSwitch.h"

#include <utility>

namespace gameui {

void ButtonSwitch::show(std::string_view look) {
    showOne({"nodeNormal", "normalBack", "nodeDisable", "pressBack", "disableBack"}, look);
}

void ButtonSwitch::press() {
    show(checked_ ? "normalBack" : "pressBack");
    checked_ = !checked_;
    pressed_ = true;
}

void ButtonSwitch::release() {
    if (std::exchange(pressed_, false)) checked_ = !checked_;
    showState();
}

void ButtonSwitch::showState() {
    show(checked_ ? "nodeNormal" : "nodeDisable");
}

void ButtonSwitch::showEnabled() {
    // Taken out of the player's hands in the middle of a press: that press never was.
    if (!enabled_ && std::exchange(pressed_, false)) checked_ = !checked_;
    enabled_ ? showState() : show("disableBack");
}

} // namespace gameui
