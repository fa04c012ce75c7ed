#include "toolkit/ui/TouchEvent.h"

#include "host/App.h"
#include "host/Loop.h"
#include "toolkit/ui/Node.h"

void ui::TouchEvent::capture(Function owner) {
    evPreCapture(*this);
    if (overed_) return;
    owner_ = std::make_shared<Function>(std::move(owner));
    captured_ = true;
    evCaptured(*this);
}

void ui::TouchEvent::exclude() {
    evUpdate.clear();
    exclusive_ = true;
    evExclude(*this);
}

void ui::TouchEvent::over() {
    captured_ = overed_ = true;
    evOvered(*this);
}

void ui::TouchEvent::tell(Phase phase) {
    // Whatever goes wrong in a handler of the owner, the others still hear the end of the touch.
    if (auto owner = owner_) guarded(the<Loop>(), "touch", [&] { (*owner)(phase, *this); });
    if (!exclusive_) guarded(the<Loop>(), "touch", [&] { evUpdate(phase, *this); });
}

void ui::TouchEvent::update() {
    if (!overed_) tell(Phase::update);
}

void ui::TouchEvent::touchUp() {
    if (overed_) return;
    tell(Phase::up);
    over();
}

void ui::TouchEvent::cancel() {
    cancelled_ = true;
    touchUp();
}

Point ui::TouchEvent::localPosition() const {
    auto node = target.lock();
    return node ? node->screenToLocal({x, y}) : Point{x, y};
}
