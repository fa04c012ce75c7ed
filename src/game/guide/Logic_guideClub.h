#pragma once

#include "game/club/Scene_clubReady.h"
#include "shell/GameDirector.h"
#include "shell/InputLock.h"

// The way into a first club match: the coach welcomes, and there is one button.
class Logic_guideClub : public ScreenModule<Scene_clubReady> {
public:
    explicit Logic_guideClub(RtAgent& logic);

private:
    void askForTask();
    void leaveOnlyStart(); // to the player's fingers
    void start();
    void backToChoice();
    void found(const Record& match);

    const Club& club_;
    InputLock lock_;
    Timer patience_;
    int search_ = 0; // an answer to an earlier one comes too late
};
