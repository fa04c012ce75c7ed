#include "toolkit/ui/FreePress.h"

#include <utility>

namespace ui {

FreePress::FreePress(Node& node, Handlers handlers)
    : state_(std::make_shared<State>(State{std::move(handlers)})) {
    auto call = [](const Function& handler, TouchEvent& touch) {
        if (handler) handler(touch);
    };
    node.catchTouch();
    listeners_ += node.evTouchDown.add([state = state_, call, &node](DisplayNode&, TouchEvent& touch) {
        const bool own = touch.target.lock().get() == &node; // its tap recogniser came first
        if (state->touch || ((touch.captured() || touch.target.lock()) && !own)) return;
        state->touch = &touch;
        touch.target = node.weak_from_this(); // no other one below takes this press, too
        call(state->handlers.down, touch);
    });
    listeners_ += node.evTouching.add([state = state_, call](DisplayNode&, TouchEvent& touch) {
        if (state->touch == &touch) call(state->handlers.move, touch);
    });
    listeners_ += node.evTouchUp.add([state = state_, call](DisplayNode&, TouchEvent& touch) {
        if (state->touch != &touch) return;
        state->touch = nullptr;
        call(state->handlers.up, touch);
    });
}

void FreePress::cancel() {
    if (state_) state_->touch = nullptr;
}

} // namespace ui
