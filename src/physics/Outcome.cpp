/*
 * Strikes and steps the caller's own table until nothing moves, so that table stays changed.
 */
#include "physics/Outcome.h"

#include <algorithm>

namespace pool {

bool Outcome::isPotted(int ball) const {
    return std::ranges::find(potted, ball) != potted.end();
}

Outcome playOut(Physics& table, const Shot& shot) {
    constexpr double stepTime = 1.0 / 60;
    Outcome outcome;
    table.hit(shot);
    for (const Step* step = &table.update(); step->moving; step = &table.update()) {
        outcome.seconds += stepTime;
        for (const Touch& touch : step->balls) {
            if (outcome.first) break;
            // The cue ball is 0, so the sum is the other ball's number: {0, 5} and {5, 0} both
            // give 5.
            if (touch.ball == 0 || touch.other == 0) outcome.first = touch.ball + touch.other;
        }
        // A cushion met earlier in the same step as the first contact counts too.
        outcome.cushion |= outcome.first && !step->cushions.empty();
        for (const Touch& touch : step->pockets) outcome.potted.push_back(touch.ball);
    }
    return outcome;
}

} // namespace pool
