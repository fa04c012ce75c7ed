#pragma once

#include <array>
#include <functional>

#include "game/club/Logic_chipParticleFly.h"
#include "game/club/PraiseRows.h"
#include "game/club/Widget_clubResultRole.h"

// The end of a club match: both players, how often each was praised, and the chips that this gives them.
class Widget_clubResult : public GameWidget {
public:
    using Done = std::function<void()>;
    using Pair = PraiseRows::Pair; // of the player, of the opponent
    using PraiseNums = PraiseRows::PraiseNums;

    Widget_clubResult(RtAgent& owner, UIBase& father);

    Own<Widget_clubResultRole> playerInfo, enemyInfo;

    void updatePraise(const PraiseNums& nums, const Pair& chips, Done done = {}) {
        praises_.update(nums, chips, std::move(done));
    }
    void updateRoleChips(const Pair& chips, Done done = {}); // counts them up on both sides
    void showChipParticle(const Pair& chips);

private:
    PraiseRows praises_;
    std::array<Own<Logic_chipParticleFly>, 2> particles_;
};
