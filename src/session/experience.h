#pragma once

#include <fmt/core.h>

#include <string>

#include "host/Record.h"

// The experience of players and cues. Client and server reckon it alike, from the tables in `global.numeric`.
namespace experience {

enum System { road = 1, club = 2, fame = 3, ladder = 5 }; // in which players earn it

// Level: the city, or that of the ladder. Result: "win" or "lose".
inline int rewardOf(const Record& systems, int system, int level, const std::string& result) {
    return systems[std::to_string(system)][fmt::format("{}{:02}", system, level)][result + "Exp"].integer();
}

struct Level {
    int lv;
    double exp, left = 0; // what the cap has left over
};
// Where a player or a cue comes to with so much. A level that needs nothing is the last.
inline Level climb(int lv, double exp, const Record& needs, int cap = 0) {
    auto need = [&] { return (needs[lv].isTable() ? needs[lv][1] : needs[lv]).number(); };
    while (need() > 0 && exp >= need()) {
        exp -= need();
        if (++lv == cap) return {lv, 0, exp};
    }
    return {lv, exp};
}

inline void gain(Record& player, double amount, const Record& needs) {
    const Level level = climb(player["lv"].integer(1), player["exp"].number() + amount, needs);
    player.set("lv", level.lv).set("exp", level.exp);
}

} // namespace experience
