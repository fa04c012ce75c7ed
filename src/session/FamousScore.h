#pragma once

#include <functional>
#include <vector>

#include "host/Record.h"
#include "session/cueFigures.h"

// What each potted ball is worth: "data.templateData.global.numeric.famous".
struct FamousRules {
    explicit FamousRules(const Record& record);

    // A chain of balls pays for its next one by how many it has before it.
    struct Chain {
        double a = 0, b = 0, c = 0;
        double next(int before) const { return a * before * before + b * before + c; }
    };
    double basicScore = 0;
    Chain comboShotScore, comboNumberScore;
};

// What a cue adds to each pot, and to one that goes on with either chain.
struct FamousCue {
    FamousCue() = default;
    explicit FamousCue(const std::function<double(Stat)>& stat);
    double n = 0, g = 0, h = 0;
};

// A level of the fame challenge as it is played. Whoever has the table says what happens on it, in that
// order:
//
//     score.strike(cue); score.pot(3); score.pot(0); score.rest();     or     score.timeOut();
//
// The client does so while it draws the balls, the server when it plays the same shots again: so both come to
// the same score, and to the same lives.
class FamousScore {
public:
    static constexpr int mostLives = 14, boughtLives = 4;

    FamousScore(const FamousRules& rules, int lives) : curLife(lives), rules_(rules) {}

    void strike(const FamousCue& cue);
    struct Pot {
        double amount = 0;         // that flies into the score bar; a potted cue ball brings nothing
        bool isNextNumber = false; // it goes on with the chain of numbers
    };
    Pot pot(int ball);
    void rest(); // all balls, after a shot
    void timeOut();

    int step = 1;            // the turn, counted from 1
    int curLife;             // never below 0
    bool isFreeBall = false; // the cue ball is in the player's hand, until the next shot

    // The chains: balls without a miss between them, and balls in the order of their numbers.
    int lgCurAmt = 0, lhCurAmt = 0;
    int lastInBagBall = -1;
    struct Combos {
        std::vector<std::vector<int>> lg, lh; // all of them, those of a single ball too
    } comboList;

    // What was scored: the balls, the chains, and what the cue added to each.
    double bScore = 0, lgScore = 0, lhScore = 0, nCueScore = 0, gCueScore = 0, hCueScore = 0;
    double total() const { return bScore + lgScore + lhScore + nCueScore + gCueScore + hCueScore; }

private:
    void lose(int lives);

    FamousRules rules_;
    FamousCue cue_;
    bool isPotFlag_ = false; // a ball has dropped since the strike
};
