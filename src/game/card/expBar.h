#pragma once

#include <algorithm>

#include "toolkit/gameui/UIBase.h"

// A thin bar of the title bar and the player cards, with a glow at its end. It's never narrower than its
// round ends.
inline void showExp(const UIBase& frame, UIBase& fill, UIBase& glow, double exp, double upgradeExp) {
    constexpr double ends = 16;
    const double part = upgradeExp > 0 ? std::clamp(exp / upgradeExp, 0., 1.) : 0;
    const double way = part * (frame.getSize().w - ends);
    fill.setSize(ends + way, {});
    glow.setPosition(ends / 2 + way, {});
}
