#pragma once

#include <functional>

#include "toolkit/ui/Node.h"

namespace ui {

// A control that a press moves at once, without a tap: an aim, a stroke, chalk. It hears only presses that
// nothing above it has taken, such as an open dialog, and each from its down to its up:
//     aim_ = ui::FreePress(node, {.down = ..., .move = ..., .up = ...});
class FreePress {
public:
    using Function = std::function<void(TouchEvent&)>;
    struct Handlers {
        Function down{}, move{}, up{}; // move comes every frame, also from a resting finger
    };
    FreePress() = default;
    FreePress(Node& node, Handlers handlers);

    bool pressed() const { return state_ && state_->touch; }
    void cancel(); // nothing more of this press: the control is dead until the next one

private:
    struct State {
        Handlers handlers;
        const TouchEvent* touch = nullptr;
    };
    std::shared_ptr<State> state_;
    Listeners listeners_;
};

} // namespace ui
