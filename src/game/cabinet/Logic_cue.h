#pragma once

#include "game/cabinet/Scene_gameCue.h"
#include "shell/GameDirector.h"

// The module of the cue cabinet.
class Logic_cue : public ScreenModule<Scene_gameCue> {
public:
    explicit Logic_cue(RtAgent& logic);

private:
    void leave(const std::string& target);
};
