#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/famous/Action_famousBoxOpenFX.h"
#include "shell/GameDialog.h"

// One reward of a box comes to its place in a row of up to four, or of six.
class Action_famousBoxOpen : public GameAction {
public:
    Action_famousBoxOpen(UIBase& father, size_t places, size_t place, const Reward& reward); // from 1

    void showOneReward(std::function<void()> done = {}); // called back when it shines

    Own<Action_famousBoxOpenFX> fxAction;

private:
    const std::string clip_;
};

// What was in a treasure box. It shows as many as have a place; a tap ends it.
class Dialog_famousReward : public GameDialog {
public:
    Dialog_famousReward(RtAgent& owner, const std::vector<Reward>& rewards, std::function<void()> closed);

private:
    static constexpr size_t places = 4;
    void showReward();
    std::vector<Own<Action_famousBoxOpen>> rewards_;
};
