#pragma once

#include <string>

#include "session/praise.h"
#include "shell/GameNet.h"

// The praised shots of a match, for which the server pays chips.
struct PraiseReport {
    std::array<std::array<int, 4>, 2> praiseLevelList{};  // the player's shots by level, the opponent's
    std::array<int, praiseTypes.size()> praiseTypeList{}; // the player's by type

    Record record() const;
};

// Reports them at the end of a match: `the<Net_praise>()`.
class Net_praise : public GameNet {
public:
    // The data's `chipNum` holds the chips of the player and of the opponent.
    void clubPraiseReward(const std::string& clubID, const PraiseReport& report, Answer callback = {});
    void guideClubPraiseReward(const std::string& clubID, const PraiseReport& report, Answer callback = {});
};
