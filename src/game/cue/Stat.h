#pragma once

#include <array>

// What a cue does for its player. Templates name the stats by these keys and list them in this order.
enum class Stat { nScor, gScor, hScor, nCrit, gCrit, hCrit, sLine, sTime, sMiss, sFree };

inline constexpr std::array<const char*, 10> statKeys = {"nScor", "gScor", "hScor", "nCrit", "gCrit",
                                                         "hCrit", "sLine", "sTime", "sMiss", "sFree"};
