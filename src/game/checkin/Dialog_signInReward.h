#pragma once

#include <functional>
#include <vector>

#include "game/checkin/signInCards.h"
#include "shell/GameDialog.h"

// What the day has brought. The player has it as soon as the dialog is there.
class Dialog_signInReward : public GameDialog {
public:
    Dialog_signInReward(const Record& rows, std::function<void()> closed);

private:
    std::vector<Own<Widget_signInReward>> rewards_;
};
