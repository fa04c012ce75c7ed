#pragma once

#include <filesystem>

namespace maps {

// Prints how often players of four skills pass each level of the road, and what its rings cost the best of
// them.
void measureRoad(const std::filesystem::path& folder);

} // namespace maps
