#pragma once

#include <functional>

#include "game/reward/Reward.h"
#include "shell/GameAction.h"

// A reward that has come out of a box: its picture in a glow, and how much or what it is.
class Action_famousBoxOpenFX : public GameAction {
public:
    Action_famousBoxOpenFX(UIBase& father, const Reward& reward);

    void appear(std::function<void()> done = {});
    void disappear(std::function<void()> done = {});
    void wait(); // shines on
};
