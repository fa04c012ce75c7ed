#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/checkin/Config_signIn.h"
#include "game/ready/Widget_itemTips.h"
#include "game/reward/Reward.h"
#include "shell/GameAction.h"

// A reward on the card of its day, where a press tells what it is, or in the dialog of those just won.
class Widget_signInReward : public GameWidget {
public:
    Widget_signInReward(RtAgent& owner, UIBase& father, const CheckIn::Reward& reward);
    Widget_signInReward(RtAgent& owner, UIBase& father, const Reward& won);
    void clearTips() { tips_.reset(); }

private:
    Own<Widget_itemTips> tips_;
};

// A day of the week: its game and what it brings.
class Widget_signIn : public GameWidget {
public:
    Widget_signIn(RtAgent& owner, UIBase& father, int number, const CheckIn::Day& day);

    void setCurSignIn() { symbols["s9_signIn_out"].show(); }
    void clearAllRewardTips();
    void signInOpen(std::function<void()> done); // it grows and tells of its game

private:
    std::vector<Own<Widget_signInReward>> rewards_;
    Own<GameAction> turn_;
};
