#pragma once

#include <array>

// What a shot can be praised for. Matches report it by number.
enum PraiseType {
    breakPraise,
    topSpinPraise,
    backSpinPraise,
    curvePraise,
    stopPraise,
    farPraise,
    hookPraise,
    turningPraise,
    borrowPraise,
    passPraise,
    tangentPraise,
    balkPraise,
    luckyPraise
};
inline constexpr std::array praiseTypes = {"breakPraise",  "topSpinPraise", "backSpinPraise", "curvePraise",
                                           "stopPraise",   "farPraise",     "hookPraise",     "turningPraise",
                                           "borrowPraise", "passPraise",    "tangentPraise",  "balkPraise",
                                           "luckyPraise"};

// The powers of a player, from 0 to 100, in the order of the card and of the titles.
inline constexpr std::array rolePowerIdx = {"breakPraise",    "farPraise",  "topSpinPraise", "turningPraise",
                                            "backSpinPraise", "hookPraise", "stopPraise",    "luckyPraise",
                                            "passPraise",     "balkPraise", "borrowPraise",  "faultPraise"};
inline constexpr int roundOfMatches = 20; // after which they are judged anew
