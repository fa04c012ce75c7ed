#pragma once

#include <vector>

#include "physics/Physics.h"

// The computer player: it tries shots on a copy of the table and takes the best, within some milliseconds.
namespace pool {

// The balls that the player may hit first; the 8 counts only when it is the last.
using Targets = std::vector<int>;

Shot doAI(const Physics& table, const Targets& targets);

struct PlacedShot {
    Vec place; // of the cue ball
    Shot shot;
};

// With the cue ball in hand; before an untouched rack only behind the head spot.
PlacedShot positFreeBall(const Physics& table, const Targets& targets, bool isUntouched);

} // namespace pool
