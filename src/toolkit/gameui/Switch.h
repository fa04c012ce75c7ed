#pragma once

#include "toolkit/gameui/Toggle.h"

namespace gameui {

// A check box: a back with a mark over it. It changes on the tap.
class Switch : public Toggle {
public:
    using Toggle::Toggle;

protected:
    void press() override { showBack("pressBack"); }
    void release() override;
    void showState() override;
    void showEnabled() override;

private:
    void showBack(std::string_view look) { showOne({"normalBack", "pressBack", "disableBack"}, look); }
};

} // namespace gameui
