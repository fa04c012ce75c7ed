#pragma once

#include "physics/Ball.h"

// Where a ball meets the borders of the cloth: cushions, jaws and pockets.
namespace pool {

inline constexpr double never = 1e9; // seconds

// What a ball meets first on its straight way, if it meets anything in time.
struct Border {
    enum Kind { none, cushion, pocket } kind = none;
    int id = 0;
    double time = never;
};

// Two things that near each other more slowly (units a second) lie still together.
inline constexpr double stillness = 0.01;

// When a moving point comes within reach of a target that lies `ahead` of it. It answers `never` for a time
// later than `within`, and when the two don't come closer.
inline double timeToMeet(Vec ahead, Vec velocity, double reach, double within) {
    double closing = dot(ahead, velocity);
    double gap = dot(ahead, ahead) - reach * reach;
    if (closing <= stillness * reach || gap > 2 * closing * within) return never;
    if (gap <= 0) return 0;
    double miss = cross(ahead, velocity);
    double depth = dot(velocity, velocity) * reach * reach - miss * miss;
    if (depth < 0) return never;
    double time = gap / (closing + std::sqrt(depth));
    return time <= within ? time : never;
}

Border firstBorder(Vec place, Vec velocity, double within);

// The way from the nearest point of a cushion to a ball, of length 1.
Vec awayFromCushion(int cushion, Vec place);

// Whether a ball finds room there between the cushions, and would not fall into a pocket.
bool isOnCloth(Vec place);
// The nearest point of the open cloth, clear of all cushions and pockets.
Vec ontoCloth(Vec place);

} // namespace pool
