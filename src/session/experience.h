#pragma once

#include <fmt/core.h>

#include <string>

#include "host/Record.h"

// What players learn by playing. Client and server reckon it alike, from the tables in `global.numeric`.
namespace experience {

enum System { road = 1, club = 2, fame = 3, ladder = 5 }; // in which it is earned

// Level: the city, or that of the ladder. Result: "win" or "lose".
inline int rewardOf(const Record& systems, int system, int level, const std::string& result) {
    return systems[std::to_string(system)][fmt::format("{}{:02}", system, level)][result + "Exp"].integer();
}

// Adds to a player's `exp` and, where that is enough, to `lv`. A level that needs nothing is the last.
inline void gain(Record& player, double amount, const Record& needs) {
    int lv = player["lv"].integer(1);
    double exp = player["exp"].number() + amount;
    for (double need = needs[lv].number(); need > 0 && exp >= need; need = needs[lv].number()) {
        exp -= need;
        ++lv;
    }
    player.set("lv", lv).set("exp", exp);
}

} // namespace experience
