#pragma once

#include <array>

#include "game/famous/peak/Config_peakChallenge.h"
#include "game/table/Logic_poolGeneral.h"

// A table to which balls are added while the game goes on. The potted ones are the supply.
class Logic_poolPeakChallengeTest : public Logic_poolGeneral {
public:
    explicit Logic_poolPeakChallengeTest(Scene_table& scene); // with the cue ball alone

    // Somewhere on the free cloth; nothing without a ball in the supply.
    void createOneBall(const PeakBall& kind);
    const PeakBall& kindOf(int ball) const { return *kinds_.at(size_t(ball)); }
    int ballsInPlay() const; // the cue ball too

private:
    std::array<const PeakBall*, pool::Physics::ballCount> kinds_{};
};
