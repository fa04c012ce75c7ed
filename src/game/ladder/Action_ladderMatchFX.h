#pragma once

#include <functional>
#include <memory>

#include "game/ladder/Config_ladder.h"
#include "shell/GameAction.h"

// A burst of light with the emblem of a ladder level.
class Action_ladderMatchFX : public GameAction {
public:
    explicit Action_ladderMatchFX(UIBase& father);
    void fxShow(const LadderLevel& level, std::function<void()> done = {});

private:
    std::shared_ptr<Picture> icon_;
};
