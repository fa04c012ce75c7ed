#pragma once

#include <functional>
#include <string>

#include "shell/GameAction.h"

// The picture of a city on the ready screens.
class Action_generalCitys : public GameAction {
public:
    Action_generalCitys(UIBase& father, int city);
    void cityIn(std::function<void()> done = {}) { play(layout_ + "_in", std::move(done)); }
    void cityOut(std::function<void()> done = {}) { play(layout_ + "_out", std::move(done)); }

private:
    std::string layout_;
};
