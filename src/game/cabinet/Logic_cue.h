#pragma once

#include "game/cabinet/Scene_gameCue.h"
#include "shell/GameDirector.h"

// The module of the cue cabinet.
class Logic_cue : public Module {
public:
    explicit Logic_cue(RtAgent& logic);
    void remove() override;

private:
    void leave(const std::string& target);
    Own<Scene_gameCue> scene_;
};
