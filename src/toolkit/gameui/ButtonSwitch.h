#pragma once

#include "toolkit/gameui/Toggle.h"

namespace gameui {

// A switch with one picture for each look.
class ButtonSwitch : public Toggle {
public:
    using Toggle::Toggle;

protected:
    void press() override { show(checked_ ? "normalBack" : "pressBack"); }
    void release() override { showState(); }
    void showState() override { show(checked_ ? "nodeNormal" : "nodeDisable"); }
    void showEnabled() override { enabled_ ? showState() : show("disableBack"); }

private:
    void show(std::string_view look) {
        showOne({"nodeNormal", "normalBack", "nodeDisable", "pressBack", "disableBack"}, look);
    }
};

} // namespace gameui
