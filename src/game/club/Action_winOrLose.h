#pragma once

#include <functional>
#include <string>

#include "shell/GameAction.h"

// The emblem of the winner, which shines on, or of the loser.
class Action_winOrLose : public GameAction {
public:
    Action_winOrLose(UIBase& father, const std::string& result, std::function<void()> done = {});
};
