#pragma once

#include <memory>
#include <vector>

#include "host/RtAgent.h"
#include "toolkit/ui/Node.h"

// Keeps the player's fingers off the screen for as long as its owner needs that: a request until its answer,
// a clip until its end, a sequence while it plays by itself. It ends with the owner's agent at the latest.
// Input is free when nobody holds one. Raw presses are still heard.
class InputLock {
public:
    InputLock() = default;
    // What stays free can be touched as long as no other lock forbids it.
    explicit InputLock(RtAgent& owner, const std::vector<ui::TouchNodePtr>& free = {})
        : filter_(std::make_shared<Listener>(ui::filter(free))),
          ended_(owner.evDestroyed.add([filter = std::weak_ptr(filter_)] {
              if (auto held = filter.lock()) held->remove();
          })) {}

    void release() { *this = InputLock(); }
    explicit operator bool() const { return filter_ != nullptr; }

private:
    std::shared_ptr<Listener> filter_;
    Listener ended_;
};
