#pragma once

#include <functional>

#include "game/club/PraiseRows.h"
#include "game/ladder/Widget_ladderResultInfo.h"

// The end of a ladder match: where both players stand, how often each was praised, and the chips that this
// gives them.
class Widget_ladderResult : public GameWidget {
public:
    Widget_ladderResult(RtAgent& owner, UIBase& father);

    Own<Widget_ladderResultInfo> playerInfo, enemyInfo;

    void updatePraise(const PraiseRows::PraiseNums& nums, const PraiseRows::Pair& chips,
                      PraiseRows::Done done = {}) {
        praises_.update(nums, chips, std::move(done));
    }

private:
    PraiseRows praises_;
};
