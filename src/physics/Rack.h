#pragma once

#include <array>
#include <functional>
#include <vector>

#include "physics/Vec.h"

namespace pool {

// The balls before the break: the cue ball on the head spot, the others touching, with the first on the foot
// spot, the 8 in the middle, and one of each group in the far corners.
std::array<Vec, 16> rack();
// The same as people rack: a little loose, and differently each time. `random` gives numbers from 0 to 1.
std::array<Vec, 16> rack(const std::function<double()>& random);
// The first 6, 10 or 15 balls in a triangle, or 9 in a diamond, each wherever it came to lie. By ball, from
// the cue ball on.
std::vector<Vec> shuffledRack(int balls, const std::function<double()>& random);

} // namespace pool
