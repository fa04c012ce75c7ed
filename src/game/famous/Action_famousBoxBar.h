#pragma once

#include <array>
#include <functional>
#include <memory>

#include "shell/GameAction.h"
#include "toolkit/display/WheelProgress.h"

// The ring over a treasure box: how far the box is on its way to the next level.
class Action_famousBoxBar : public GameAction {
public:
    using Done = std::function<void()>;
    explicit Action_famousBoxBar(UIBase& father) : GameAction("act_treasureBar", father) {}

    void setScore(double part); // 0 to 1
    void disappear(Done done = {}) { play("act_treasureBar_disappear", std::move(done)); }
    void wait(Done done = {}) { play("act_treasureBar_wait", std::move(done)); }
    void light() { timeline().repeatAction("act_treasureBar_light"); } // the box can be opened

private:
    std::array<std::shared_ptr<WheelProgress>, 2> wheels_; // the ring and its shine
};
