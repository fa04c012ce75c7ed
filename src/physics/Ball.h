#pragma once

#include "physics/Table.h"
#include "physics/Vec.h"

namespace pool {

// Lengths are units of which ONE is 480 pixels; speeds are units a second.
inline constexpr double pixel = ONE / VSCALE;
inline constexpr double ballRadius = T_PHYSICS::BALL_R;
inline constexpr double tick = 1.0 / 240; // seconds: the frictions are given for this time

// A push at the edge of a solid ball changes the speed of its surface by this much more than its own.
inline constexpr double surfaceGain = 2.5;

struct Quaternion {
    double w = 1, x = 0, y = 0, z = 0;
};

// A ball's spin is kept as speeds of its surface. `roll` is the velocity with which its top or back spin
// alone would carry it over the cloth: when it equals the velocity the ball rolls, else it slides. `side` is
// its spin to the left (seen from above, counter-clockwise), which only cushions feel.
struct Ball {
    Vec place, velocity, roll;
    double side = 0;
    Quaternion orientation; // x to the right, y up the table, z towards the player
    bool masked = false;    // taken off the table by the game
    bool potted = false;

    bool isInPlay() const { return !masked && !potted; }
    bool isMoving() const { return velocity != Vec() || roll != Vec(); }
    bool isAtRest() const { return !isMoving() && side == 0; } // a ball may also spin on its spot
    void stop();

    void rubCloth();           // the friction of one tick
    void turn(double seconds); // by its spin
};

} // namespace pool
