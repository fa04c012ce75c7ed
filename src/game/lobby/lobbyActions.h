#pragma once

#include <functional>
#include <string>
#include <utility>

#include "shell/GameAction.h"

// The pieces of the lobby that move by themselves.

// The ball of a mode, or of a lesson in the tutorial list: number 1 is the first lessons, 2 to 7 the modes.
class Action_mainBall : public GameAction {
public:
    Action_mainBall(UIBase& father, int index);
    void ballStart(); // from now on it is active
    void ballWait();  // dark, until it moves
    void ballMove(std::function<void()> done = {}) { play(clip_ + "_move", std::move(done)); }
    bool getBallActState() const { return active_; }

private:
    std::string clip_;
    bool active_ = false;
};

// The glints of the cue cabinet.
class Action_mainCue : public GameAction {
public:
    explicit Action_mainCue(UIBase& father) : GameAction("act_mainCue", father) { hide(); }
    void lightShow() {
        show();
        action->repeatAction("act_mainCue");
    }
};

// The task board.
class Action_mainTask : public GameAction {
public:
    explicit Action_mainTask(UIBase& father) : GameAction("act_mainTask", father) { hide(); }
    void haveReceiveTask() { // told with every push; the mark comes once
        if (std::exchange(marked_, true)) return;
        show();
        play("act_mainTask_in", [this] { action->repeatAction("act_mainTask_undone"); });
    }
    void noReceiveTask() {
        marked_ = false;
        show();
        play("act_mainTask_done");
    }

private:
    bool marked_ = false;
};

// Points to the ball that was just explained.
class Action_guideMainBallFX : public GameAction {
public:
    explicit Action_guideMainBallFX(UIBase& father) : GameAction("act_mainBall_tipsFX", father) { hide(); }
    void showClickFX() {
        show();
        action->repeatAction("act_mainBall_tipsFX");
    }
};

// Points to the cue cabinet when it has news.
class Action_guideMainCueFX : public GameAction {
public:
    explicit Action_guideMainCueFX(UIBase& father) : GameAction("act_cue_btnFX", father) { hide(); }
    void fxShow() {
        show();
        action->repeatAction("act_cue_btnFX");
    }
};
