#include "game/famous/Dialog_famousReward.h"

#include <fmt/format.h>

#include <algorithm>

Action_famousBoxOpen::Action_famousBoxOpen(UIBase& father, size_t places, size_t place, const Reward& reward)
    : GameAction(places == 6 ? "act_ladder_boxopen_01" : fmt::format("act_famous_boxopen_{:02}", places),
                 father),
      clip_(fmt::format("act_light_{}_{}", places, place)) {
    hide();
    fxAction = own<Action_famousBoxOpenFX>(symbols["nod_glowlight_" + std::to_string(place)], reward);
}

void Action_famousBoxOpen::showOneReward(std::function<void()> done) {
    show();
    play(clip_, [this, done = std::move(done)] {
        fxAction->appear([this, done] {
            fxAction->wait();
            if (done) done();
        });
    });
}

Dialog_famousReward::Dialog_famousReward(RtAgent& owner, const std::vector<Reward>& rewards,
                                         std::function<void()> closed)
    : GameDialog(owner, "pop_frameTreasure") {
    const size_t count = std::min(rewards.size(), places);
    for (size_t i = 0; i < count; ++i)
        rewards_.push_back(
            own<Action_famousBoxOpen>(symbols["cont_famous_boxopen"], count, i + 1, rewards[i]));
    listeners_ += selectors.listen("btn_frameTreasure_evTapped", [this, closed = std::move(closed)] {
        leave("frameTreasure_out", closed);
    });
    showReward();
}

void Dialog_famousReward::showReward() {
    constexpr double pause = 0.2;
    appear("frameTreasure_in");
    for (size_t i = 0; i < rewards_.size(); ++i)
        rtAgent.wait(pause * double(i + 1), [this, i] { rewards_[i]->showOneReward(); });
}
