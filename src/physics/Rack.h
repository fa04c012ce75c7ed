#pragma once

#include <array>

#include "physics/Vec.h"

namespace pool {

// The balls before the break: the cue ball on the head spot, the others touching, with the first on the foot
// spot, the 8 in the middle, and one of each group in the far corners.
std::array<Vec, 16> rack();

} // namespace pool
