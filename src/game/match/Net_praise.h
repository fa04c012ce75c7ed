#pragma once

#include <array>
#include <string>

#include "shell/GameNet.h"

// The praised shots of a match, for which the server pays chips.
struct PraiseReport {
    static constexpr int levels = 4, types = 13;

    std::array<std::array<int, levels>, 2> praiseLevelList{}; // the player's shots by level, the opponent's
    std::array<int, types> praiseTypeList{};                  // the player's by type

    Record record() const;
};

// Reports them at the end of a match: `the<Net_praise>()`.
class Net_praise : public GameNet {
public:
    // The data's `chipNum` holds the chips of the player and of the opponent.
    void clubPraiseReward(const std::string& clubID, const PraiseReport& report, Callback callback = {});
    void guideClubPraiseReward(const std::string& clubID, const PraiseReport& report, Callback callback = {});
};
