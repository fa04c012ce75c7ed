#pragma once

#include "game/famous/FamousGame.h"
#include "game/famous/peak/Logic_poolPeakChallengeTest.h"

// The peak challenge: a table that fills up again from level to level, for as long as the lives last. The
// server knows nothing of it.
class Logic_peakChallengeGameTest : public FamousGame {
public:
    // The id of the first level, "000001" without one.
    Logic_peakChallengeGameTest(RtAgent& logic, const ModuleArgs& args);

    struct Score {
        double lgScore = 0, bScore = 0, nCueScore = 0, gCueScore = 0; // chains, balls, what the cue added
        double total() const { return lgScore + bScore + nCueScore + gCueScore; }
    };
    const Score& score() const { return score_; }
    int level() const { return level_; } // the one that was built last

private:
    void buildLevel();
    void potted(int ball);
    void rest(bool cueBallPotted);
    void loseLives();
    void showScore();
    void leave() override { leaveFor("peakReady"); }
    Logic_poolPeakChallengeTest& table() { return dynamic_cast<Logic_poolPeakChallengeTest&>(*table_); }

    Score score_;
    int level_ = 0, curLife_, lgCurAmt_ = 0; // the length of the chain
    bool isPotFlag_ = false, isPassLevel_ = false;
};
