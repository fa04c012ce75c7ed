#pragma once

#include <functional>
#include <vector>

#include "game/ladder/Widget_ladderReward.h"
#include "game/reward/Reward.h"
#include "shell/GameDialog.h"

// The settlement of last week's ladder, page by page: where the player stood, the box that this earns, the
// stars, and where the new week begins. Opening the box adds what was in it to the player's holdings.
class Dialog_ladderReward : public GameDialog {
public:
    struct Settlement {
        LadderInfo before, after;
        std::vector<Reward> rewards; // which the server has granted
        bool isBooked = false;       // the player's holdings have them already
    };
    Dialog_ladderReward(RtAgent& owner, const Settlement& settlement, std::function<void()> closed = {});

private:
    void changeStep();
    void getReward();

    const std::vector<Reward> rewards_;
    const bool isBooked_;
    std::function<void()> closed_;
    Own<Widget_ladderReward> body_;
    Own<GameDialog> pop_;
    int step_ = 1;
};
