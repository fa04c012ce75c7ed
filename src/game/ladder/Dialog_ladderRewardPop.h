#pragma once

#include <functional>
#include <vector>

#include "game/famous/Action_famousBoxOpenFX.h"
#include "shell/GameDialog.h"

// One reward of a box comes to its place in the row.
class Action_ladderBoxOpen : public GameAction {
public:
    static constexpr size_t places = 6;
    Action_ladderBoxOpen(UIBase& father, size_t place, const Reward& reward); // from 1
    void remove() override;

    void showOneReward(std::function<void()> done); // called back when it shines

private:
    const size_t place_;
    Own<Action_famousBoxOpenFX> icon_;
};

// What was in the box, one after the other.
class Dialog_ladderRewardPop : public GameDialog {
public:
    Dialog_ladderRewardPop(RtAgent& owner, const std::vector<Reward>& rewards, std::function<void()> closed);
    void remove() override;

private:
    void showReward(size_t index);
    std::vector<Own<Action_ladderBoxOpen>> lights_;
};
