#pragma once

#include <array>
#include <string>

// What a cue does for its player. Templates name the stats by these keys and list them in this order.
enum class Stat { nScor, gScor, hScor, nCrit, gCrit, hCrit, sLine, sTime, sMiss, sFree };

inline constexpr std::array<const char*, 10> statKeys = {"nScor", "gScor", "hScor", "nCrit", "gCrit",
                                                         "hCrit", "sLine", "sTime", "sMiss", "sFree"};

using Stats = std::array<double, statKeys.size()>;
inline double& of(Stats& stats, Stat stat) {
    return stats[static_cast<size_t>(stat)];
}
inline double of(const Stats& stats, Stat stat) {
    return stats[static_cast<size_t>(stat)];
}
