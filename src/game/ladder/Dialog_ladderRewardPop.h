#pragma once

#include <functional>
#include <vector>

#include "game/famous/Dialog_famousReward.h"

// What was in the box, one after the other.
class Dialog_ladderRewardPop : public GameDialog {
public:
    Dialog_ladderRewardPop(RtAgent& owner, const std::vector<Reward>& rewards, std::function<void()> closed);

private:
    static constexpr size_t places = 6;
    void showReward(size_t index);
    std::vector<Own<Action_famousBoxOpen>> lights_;
};
