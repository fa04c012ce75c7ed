#pragma once

#include <array>
#include <functional>
#include <optional>

#include "physics/Ai.h"
#include "physics/Outcome.h"

namespace server {

// The rules of 8-ball for two, seats 0 and 1. It knows the table, plays every shot itself, and believes
// nobody.
class Referee {
public:
    explicit Referee(const std::function<double()>& random, int breaker = 0);
    // A game under way, with seat 0 at the table and its group; 0: none are chosen yet.
    Referee(const pool::Physics& table, int group);

    // Who has fouled is told so by these numbers, the other one by the number 1000 above.
    enum Foul {
        none = 0,
        scratch = 102001,
        noBall = 102002,
        wrongBall = 102003,
        noCushion = 102004,
        time = 102005
    };
    struct Verdict {
        Foul foul = none;
        bool isEarly = false;     // the 8 was potted before its time
        bool changes = false;     // the other one is at the table now
        bool chosen = false;      // the groups are decided
        bool isClearance = false; // won in one visit, from the first ball of the group to the 8
        std::optional<int> winner;
        double seconds = 0; // until all balls rest
    };
    // The shot of whoever is at the table. With the cue ball in hand it is placed first.
    Verdict play(const pool::Shot& shot, std::optional<pool::Vec> cueBall = {});
    Verdict timeOut();

    const pool::Physics& table() const { return table_; }
    uint16_t mapFlag() const; // bit i: ball i is off the table
    int turn() const { return turn_; }
    bool ballInHand() const { return ballInHand_; }
    bool isBreak() const { return isBreak_; }
    int group(int seat) const { return groups_[size_t(seat)]; } // 7, 15, or 0 while the table is open
    pool::Targets targets(int seat) const;                      // what may be hit first

    // For a hand that moves the cue ball: whether it may lie there.
    bool place(pool::Vec cueBall);

private:
    bool isCleared(int seat) const;
    void change();
    void choose(const pool::Outcome& outcome);
    void spot(int ball, double x);
    Verdict foul(Foul foul, double seconds);

    pool::Physics table_;
    int turn_;
    bool ballInHand_ = true, isBreak_ = true;
    uint16_t gone_ = 0; // as the present visit began
    std::array<int, 2> groups_{};
};

} // namespace server
