#pragma once

#include "toolkit/gameui/Toggle.h"

namespace gameui {

// A check box: a back with a mark over it. It changes on the tap.
class Switch : public Toggle {
public:
    using Toggle::Toggle;

protected:
    void press() override;
    void release() override;
    void tap() override;
    void showRest() override;
};

} // namespace gameui
