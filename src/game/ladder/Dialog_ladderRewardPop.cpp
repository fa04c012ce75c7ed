#include "game/ladder/Dialog_ladderRewardPop.h"

#include <algorithm>

Action_ladderBoxOpen::Action_ladderBoxOpen(UIBase& father, size_t place, const Reward& reward)
    : GameAction("act_ladder_boxopen_01", father), place_(place) {
    hide();
    icon_ = own<Action_famousBoxOpenFX>(symbols["nod_glowlight_" + std::to_string(place)], reward);
}

void Action_ladderBoxOpen::remove() {
    icon_.reset();
    GameAction::remove();
}

void Action_ladderBoxOpen::showOneReward(std::function<void()> done) {
    show();
    play("act_light_6_" + std::to_string(place_), [this, done = std::move(done)] {
        icon_->appear([this, done] {
            icon_->wait();
            done();
        });
    });
}

Dialog_ladderRewardPop::Dialog_ladderRewardPop(RtAgent& owner, const std::vector<Reward>& rewards,
                                               std::function<void()> closed)
    : GameDialog(owner, "pop_frameTreasure") {
    for (size_t i = 0; i < std::min(rewards.size(), Action_ladderBoxOpen::places); ++i)
        lights_.push_back(own<Action_ladderBoxOpen>(symbols["cont_famous_boxopen"], i + 1, rewards[i]));
    listeners_ += selectors.listen("btn_frameTreasure_evTapped", [this, closed = std::move(closed)] {
        disappear("frameTreasure_out", [this, closed] {
            remove();
            closed();
        });
    });
    appear("frameTreasure_in", [this] { showReward(0); });
}

void Dialog_ladderRewardPop::remove() {
    lights_.clear();
    GameDialog::remove();
}

void Dialog_ladderRewardPop::showReward(size_t index) {
    if (index < lights_.size()) lights_[index]->showOneReward([this, index] { showReward(index + 1); });
}
