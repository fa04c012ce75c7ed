#include "game/ladder/Dialog_ladderRewardPop.h"

#include <algorithm>

Dialog_ladderRewardPop::Dialog_ladderRewardPop(RtAgent& owner, const std::vector<Reward>& rewards,
                                               std::function<void()> closed)
    : GameDialog(owner, "pop_frameTreasure") {
    for (size_t i = 0; i < std::min(rewards.size(), places); ++i)
        lights_.push_back(
            own<Action_famousBoxOpen>(symbols["cont_famous_boxopen"], places, i + 1, rewards[i]));
    listeners_ += selectors.listen("btn_frameTreasure_evTapped", [this, closed = std::move(closed)] {
        leave("frameTreasure_out", closed);
    });
    appear("frameTreasure_in", [this] { showReward(0); });
}

void Dialog_ladderRewardPop::showReward(size_t index) {
    if (index < lights_.size()) lights_[index]->showOneReward([this, index] { showReward(index + 1); });
}
