#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "physics/Physics.h"
#include "session/FamousScore.h"
#include "session/tableMessages.h"

// What client and server tell each other of a level of the fame challenge, and how the server judges it.
namespace famousLevel {

// The places of a rack, by ball from the cue ball on: `my_map`. Balls beyond the list aren't on the table.
Record messageOf(const std::vector<pool::Vec>& rack);
pool::Physics tableOf(const std::vector<pool::Vec>& rack);

// One turn of the player.
struct Turn {
    std::string cueID;
    std::optional<pool::Shot> shot;             // none: the time ran out
    std::optional<tableMessages::Pair> cueBall; // where it lay, while it was in the player's hand
};
// The rows of "famous.finishGame": `hitProgress`.
Record messageOf(const std::vector<Turn>& turns);
// Nothing comes of rows that nobody can have played.
std::optional<std::vector<Turn>> turnsOf(const Record& hitProgress);

// The level played again from its first places. Nothing when a turn can't have been.
struct Played {
    FamousScore score;
    bool isCleared = false;   // no ball is left but the cue ball
    bool isScratched = false; // the last shot potted it
};
struct Start {
    pool::Physics table;
    FamousRules rules;
    int lives = 0;
    int purchases = 0; // of lives, each made when there was none left
};
std::optional<Played> play(Start start, const std::vector<Turn>& turns,
                           const std::function<std::optional<FamousCue>(const std::string& cueID)>& cueOf);

} // namespace famousLevel
