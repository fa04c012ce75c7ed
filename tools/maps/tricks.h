#pragma once

#include "Level.h"

// The trick shots of the fame challenge: one stroke, and all balls fall.
namespace maps {

struct Trick {
    Places places;
    Step step;
    double window = 0; // degrees in which it works
    int powers = 0;    // steps of the power bar in which it works
    double share = 0;  // of the tries of a steady player

    bool hasSpin() const { return step.shot.spiny != 0; }
    bool looksLike(const Trick& other) const; // in a mirror, too
};

// One that works within about so many degrees.
Trick makeTrick(int balls, bool hasSpin, double window, Random& random);

} // namespace maps
