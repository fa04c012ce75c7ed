#pragma once

#include <optional>
#include <vector>

#include "physics/Physics.h"

namespace pool {

// What a shot did, as the rules ask: from the strike until all balls rest.
struct Outcome {
    std::optional<int> first; // the ball that the cue ball met first
    std::vector<int> potted;  // in order
    bool cushion = false;     // a ball met a cushion after the first contact
    double seconds = 0;

    bool isPotted(int ball) const;
};
Outcome playOut(Physics& table, const Shot& shot);

} // namespace pool
