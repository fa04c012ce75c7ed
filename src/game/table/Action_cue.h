#pragma once

#include <functional>

#include "game/profile/Templates.h"
#include "shell/GameAction.h"

// What a cue looks like in a match: its stick, ferrule and tip.
struct CuePictures {
    TextureRecord cue, ferrule, tip;
};

// The cue stick behind the cue ball.
class Action_cue : public GameAction {
public:
    explicit Action_cue(UIBase& father) : GameAction("act_GameCue", father) {}

    void setCue(const CuePictures& pictures);
    void pull(double share); // drawn back by so much of a full stroke

    void wait(std::function<void()> done = {});
    void aim();                            // until another one
    void hand(std::function<void()> done); // the coach's hand comes
    void masterAim();
    void shot(std::function<void()> done); // called when the tip meets the ball
    void afterShot(std::function<void()> done);
};
