#pragma once

#include <array>

#include "host/Record.h"

// What a player's shots are judged by, in the order of the card.
inline constexpr std::array rolePowerIdx = {"breakPraise",    "farPraise",  "topSpinPraise", "turningPraise",
                                            "backSpinPraise", "hookPraise", "stopPraise",    "luckyPraise",
                                            "passPraise",     "balkPraise", "borrowPraise",  "faultPraise"};
using Powers = std::array<double, rolePowerIdx.size()>; // from 0 to 100

inline Powers powersOf(const Record& attr) {
    Powers powers;
    for (size_t i = 0; i < powers.size(); ++i) powers[i] = attr[rolePowerIdx[i]].number();
    return powers;
}

// How a player has fared, as the server tells it.
struct PlayerStat {
    static constexpr int round = 20; // games after which the powers are judged anew

    PlayerStat() = default;
    explicit PlayerStat(const Record& record)
        : attr(record["attr"]),
          times(record["times"].integer()),
          win(record["win"].number()),
          lose(record["lose"].number()),
          perfect(record["perfect"].number()) {}

    Record attr;   // the powers by name
    int times = 0; // games of this round
    double win = 0, lose = 0, perfect = 0;
};
