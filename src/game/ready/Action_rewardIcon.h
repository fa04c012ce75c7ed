#pragma once

#include <functional>

#include "shell/GameAction.h"

// The glow around a reward.
class Action_rewardIcon : public GameAction {
public:
    explicit Action_rewardIcon(UIBase& father);
    void play(std::function<void()> done = {});
    void playRepeat();
    void stopRepeat();

private:
    bool repeating_ = false;
};
