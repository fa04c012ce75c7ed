#pragma once

#include "host/Record.h"
#include "session/praise.h"

using Powers = std::array<double, rolePowerIdx.size()>;

inline Powers powersOf(const Record& attr) {
    Powers powers;
    for (size_t i = 0; i < powers.size(); ++i) powers[i] = attr[rolePowerIdx[i]].number();
    return powers;
}

// How a player has fared, as the server tells it.
struct PlayerStat {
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
