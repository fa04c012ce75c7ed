#pragma once

#include <functional>

#include "shell/GameAction.h"

// The speech bubble of the guide character, inside another screen's layout.
class Action_guideGeneral : public GameAction {
public:
    explicit Action_guideGeneral(UIBase& father);

    // Shows the guide template's text, then speaks it; the callback gets the length of the voice in seconds.
    void setDescAndSound(const Record& guide, double delay = 1, std::function<void(double length)> done = {});
    void guideHide();

private:
    void say(const Record& guide, std::function<void(double)> done);
    Timer coming_;
    bool shown_ = false; // since the first text; hiding does not end it
};
