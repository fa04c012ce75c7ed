#pragma once

#include <functional>

#include "shell/GameAction.h"

// One star that is won or lost.
class Action_starsFX : public GameAction {
public:
    explicit Action_starsFX(UIBase& father) : GameAction("act_starFX", father) { hide(); }

    void appear(std::function<void()> done = {}) { run("act_starFX_in", std::move(done)); }
    void appearWait(std::function<void()> done = {}) { run("act_starFX_in_wait", std::move(done)); }
    void disappear(std::function<void()> done = {}) { run("act_starFX_out", std::move(done)); }
    void disappearWait(std::function<void()> done = {}) { run("act_starFX_out_wait", std::move(done)); }

private:
    void run(const char* clip, std::function<void()> done) {
        show();
        play(clip, std::move(done));
    }
};
