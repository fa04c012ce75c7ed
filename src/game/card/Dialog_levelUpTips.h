#pragma once

#include <functional>

#include "game/card/Widget_levelUpTips.h"
#include "shell/GameDialog.h"

// Celebrates a new level. A tap on its frame closes it.
class Dialog_levelUpTips : public GameDialog {
public:
    explicit Dialog_levelUpTips(const LevelUp& levelUp, std::function<void()> closed = {});
    void dialogHide();

private:
    Own<Widget_levelUpTips> body_;
    std::function<void()> closed_;
};
