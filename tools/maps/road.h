#pragma once

#include "Level.h"

// The master road: three cities of 21 levels, each a little harder than the last.
namespace maps {

struct Measured {
    Level level; // without steps: none was found
    double share = 0;
};

int levelCount();
double wantedShare(int index); // of passes, from 0
// Pot one ball, and push another out of its halo on the way.
inline constexpr int kBallCount = 3;
Level makeKBallLevel(int index);
// Chooses the most natural among so many that fit.
Measured makeRoadLevel(int index, int wishes);

} // namespace maps
