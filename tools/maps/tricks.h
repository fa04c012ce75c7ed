#pragma once

#include "Level.h"

// The trick shots of the fame challenge: one stroke, and all balls fall.
namespace maps {

struct Trick {
    Places places;
    Step step;
    double window = 0; // degrees in which it works
    int powers = 0;    // steps of the power bar in which it works
};

// One that works within about so many degrees.
Trick makeTrick(int balls, double window, Random& random);

} // namespace maps
