#pragma once

#include "game/guide/Scene_guideMasterReady.h"
#include "shell/GameDirector.h"
#include "shell/InputLock.h"

// The coach greets a newcomer, who can only go on.
class Logic_guideMasterReady : public ScreenModule<Scene_guideMasterReady> {
public:
    explicit Logic_guideMasterReady(RtAgent& logic);

private:
    InputLock lock_;
};
