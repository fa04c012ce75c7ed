#pragma once

// The rings that the cities of the master road give.
namespace rings {
inline constexpr const char* none = "12599001"; // what a player wears before the first
} // namespace rings
