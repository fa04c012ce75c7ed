#pragma once

#include <array>
#include <map>
#include <vector>

#include "game/table/Logic_pool.h"
#include "session/praise.h"

// Judges every shot when the balls rest, whoever played it: a clean one earns at most one praise.
class Logic_praise : public Removable {
public:
    explicit Logic_praise(Logic_pool& table);
    void remove() override { listeners_.clear(); }

    Event<int, int> evPraise;        // type, level from 1 to 4
    void forfeit() { foul_ = true; } // the present shot earns none, however it went

    // The first shot is the break. A table that is taken up again later has no rack.
    void setHitCount(int count);
    int getHitCount() const { return hitCount_; }
    using Statistics = std::array<int, 4>; // praises by level
    void setStatistics(const Statistics& counts) { statistics_ = counts; }
    const Statistics& getStatistics() const { return statistics_; }

private:
    // Where a ball was when something happened to it.
    struct Stop {
        enum What { start, ball, cushion, bag, rest } what;
        int other; // ball, cushion or pocket
        Point at;
    };
    struct Praise {
        PraiseType type;
        int level, clip = 0; // the clip is that of the level, or this one
    };
    using Route = std::vector<Stop>;

    void begin(const pool::Shot& shot);
    void meet(int a, int b);
    void judge();
    std::optional<Praise> testBreak() const;
    std::optional<Praise> testSnooker() const;
    std::optional<Praise> testPot() const;
    std::optional<Praise> testSpin() const;

    bool isRacked() const; // nobody has broken yet
    Point placeOf(int ball) const;
    bool isTarget(std::optional<int> ball) const;
    bool isPotted(std::optional<int> ball) const { return ball && potted_.contains(*ball); }
    double cut() const;    // degrees between the aim and the way of the ball that it foretells
    double travel() const; // of the cue ball after its first contact
    int contacts() const;  // of it after the first

    Logic_pool& table_;
    Listeners listeners_;
    std::vector<Point> rack_; // from the first ball on
    int hitCount_ = 0;
    Statistics statistics_{};

    // The present shot.
    bool foul_ = false;
    bool reached_ = false; // after the first contact a ball met a cushion, or fell
    std::vector<int> targets_;
    pool::Shot shot_;
    pool::Sight sight_;
    std::optional<int> first_, second_, byFirst_, byFirst2_, byNext_; // balls that met, in order
    std::map<int, int> potted_;                                       // targets, to their pockets
    std::array<Route, pool::Physics::ballCount> routes_;
};
