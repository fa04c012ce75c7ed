#pragma once

#include <vector>

#include "game/ready/Action_rewardIcon.h"
#include "game/ready/Widget_itemTips.h"
#include "game/reward/Drop.h"
#include "shell/GameWidget.h"

// A reward that one may still win, with a bubble that tells of it while it is pressed.
class Widget_readyReward : public GameWidget {
public:
    Widget_readyReward(RtAgent& owner, UIBase& father, const Drop& reward);

    // Slots for all of them, three a row, each row centred on the father's place.
    static std::vector<Own<Widget_readyReward>> newRows(RtAgent& owner, UIBase& father,
                                                        const std::vector<const Drop*>& rewards);

private:
    Own<Action_rewardIcon> glow_;
    Own<Widget_itemTips> tips_;
};
