#pragma once

#include <random>
#include <vector>

#include "physics/Ai.h"
#include "session/famousLevel.h"

// Plays a level of the fame challenge as the client does: the balls drop in the steps of the simulation, and
// what is told of them becomes the report for the server.
class FamousPlayer {
public:
    FamousPlayer(pool::Physics theTable, const FamousScore& start, FamousCue cue, std::string cueID)
        : table(std::move(theTable)), score(start), cue_(cue), cueID_(std::move(cueID)) {}

    pool::Physics table;
    FamousScore score;
    std::vector<famousLevel::Turn> turns;

    std::vector<int> left() const {
        std::vector<int> balls;
        for (int ball = 1; ball < pool::Physics::ballCount; ++ball)
            if (table.isInPlay(ball)) balls.push_back(ball);
        return balls;
    }

    // Until the table is cleared, or no lives are left. The hand errs by so many degrees.
    void play(std::mt19937& random, double error) {
        while (!left().empty() && score.curLife > 0) {
            if (random() % 20 == 0) {
                turn({});
                continue;
            }
            pool::Shot shot = pool::doAI(table, left());
            const double angle = std::atan2(shot.aimy, shot.aimx) +
                                 std::normal_distribution<>(0, error)(random) * std::acos(-1) / 180;
            shot.aimx = int(ONE * std::cos(angle));
            shot.aimy = int(ONE * std::sin(angle));
            turn(shot);
        }
    }

    void turn(std::optional<pool::Shot> shot) {
        turns.push_back({cueID_, shot, {}});
        if (score.isFreeBall) {
            const pool::Vec place = table.getPosition(0);
            turns.back().cueBall = {int(place.x), int(place.y)};
        }
        if (!shot) return score.timeOut();
        score.strike(cue_);
        table.hit(*shot);
        for (const pool::Step* step = &table.update(); step->moving; step = &table.update())
            for (const pool::Touch& touch : step->pockets) score.pot(touch.ball);
        score.rest();
        for (int x = -30000; score.isFreeBall && !table.freeBall(x, 0, 0); x += 500) continue;
    }

private:
    FamousCue cue_;
    std::string cueID_;
};
