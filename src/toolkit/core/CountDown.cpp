/*
 * Lowers the rest once a second and reports each step, then ends in a finish or a cancel event
 * through one path that fires only while a timer is active. A count of 3 ticks 2, 1, 0 and then
 * finishes.
 */
#include "toolkit/core/CountDown.h"

#include <stdexcept>

void CountDown::startCountDown(int count) {
    if (count < 1) throw std::invalid_argument("Time stamp must larger than 1.");
    cancelCountDown();
    timer_.cancel(); // of a listener that has started one of its own
    remain_ = count;
    timer_ = agent_.interval(1, [this] { tick(); });
}

void CountDown::tick() {
    evTick(--remain_);
    // If a listener of `evTick` cancelled the count, the rest is 0 but no timer is active, so no
    // finish follows.
    if (remain_ <= 0) finishCountDown();
}

void CountDown::finishCountDown() {
    end(evFinish);
}

void CountDown::cancelCountDown() {
    end(evCountDownCanceled);
}

void CountDown::end(const Event<>& event) {
    if (!timer_.active()) return;
    // Cancelled before the event, so that a listener can start a new count without causing a
    // cancel event; the new count's rest is then kept.
    timer_.cancel();
    event();
    if (!timer_.active()) remain_ = 0;
}
