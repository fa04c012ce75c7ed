#pragma once

#include "shell/GameAction.h"

// Marks a button that can still be used for nothing. It goes with its owner's last free use.
class Action_famousResetFX : public GameAction {
public:
    explicit Action_famousResetFX(UIBase& father) : GameAction("act_famousResetFX", father) { hide(); }
    void showFX() {
        show();
        action->repeatAction("act_famousResetFX");
    }
};
