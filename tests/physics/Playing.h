/*
 * Gives the physics tests their setup, their way to play a shot and their random numbers.
 * tableWith() builds a table from a few balls, play() hits and steps it until nothing moves and
 * gathers the touches, and Dice makes repeatable shots and tables.
 */
#pragma once

#include <map>
#include <random>

#include "physics/Physics.h"

// Tables and shots for tests; places in pixels.
namespace pool {

inline Vec at(double x, double y) {
    return {std::ceil(x * pixel), std::ceil(y * pixel)};
}

inline int power(int shown) {
    return int(std::ceil(shown / 99.0 * T_PHYSICS::HIT_MAX));
}

inline Physics tableWith(const std::map<int, Vec>& balls) {
    std::array<Vec, Physics::ballCount> places;
    // A set bit takes a ball out of play, so all start out and each listed ball clears its own:
    // balls 0 and 3 leave 0xfff6.
    uint16_t mask = 0xffff;
    for (auto& [ball, place] : balls) {
        places[ball] = at(place.x, place.y);
        mask &= ~(1 << ball);
    }
    Physics table;
    table.init(places);
    table.updateMapFlag(mask);
    return table;
}

// All that a shot does, until everything rests.
struct Played {
    std::vector<Touch> balls, cushions, pockets;
    int steps = 0;
    double travel = 0; // of the cue ball, in pixels

    bool isPotted(int ball) const {
        for (auto& touch : pockets)
            if (touch.ball == ball) return true;
        return false;
    }
};

inline Played play(Physics& table, const Shot& shot) {
    Played played;
    table.hit(shot);
    Vec last = table.getPosition(0);
    // The limit ends a shot that won't come to rest, and its step count then shows the failure.
    for (const Step* step = &table.update(); step->moving && played.steps < 10000; step = &table.update()) {
        ++played.steps;
        played.travel += length(table.getPosition(0) - last) / pixel;
        last = table.getPosition(0);
        auto append = [](auto& all, auto& some) { all.insert(all.end(), some.begin(), some.end()); };
        append(played.balls, step->balls);
        append(played.cushions, step->cushions);
        append(played.pockets, step->pockets);
    }
    return played;
}

// The same numbers on every machine, which the library's distributions don't promise.
class Dice {
public:
    // Both ends are included: number(2, 6) can give 2 as well as 6.
    int number(int low, int high) { return low + int(engine_() % unsigned(high - low + 1)); }
    Shot shot() {
        Vec aim = direction({double(number(-1000, 1000)), double(number(-1000, 1000))}) * ONE;
        Vec tip = Vec{double(number(-700, 700)), double(number(-700, 700))} * (ONE / 1000.0);
        return {number(530, T_PHYSICS::HIT_MAX), int(aim.x), int(aim.y), int(tip.x), int(tip.y)};
    }
    Physics table(int balls) {
        Physics table = tableWith({});
        // A ball that finds no room is tried again elsewhere, so balls must not be above
        // Physics::ballCount: freeBall refuses number 16 and the loop would not end.
        for (int i = 0; i < balls;) {
            int x = number(-57200, 57200), y = number(-27700, 27700);
            if (table.freeBall(x, y, i)) ++i;
        }
        return table;
    }

private:
    std::mt19937 engine_{1};
};

} // namespace pool
