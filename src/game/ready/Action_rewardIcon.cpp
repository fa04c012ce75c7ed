#include "game/ready/Action_rewardIcon.h"

#include <utility>

Action_rewardIcon::Action_rewardIcon(UIBase& father) : GameAction("act_generalFX_1", father) {
    hide();
}

void Action_rewardIcon::play(std::function<void()> done) {
    show();
    action->playAction("act_generalFX_1", std::move(done));
}

void Action_rewardIcon::playRepeat() {
    if (std::exchange(repeating_, true)) return;
    show();
    action->repeatAction("act_generalFX_1");
}

void Action_rewardIcon::stopRepeat() {
    if (!std::exchange(repeating_, false)) return;
    hide();
    action->finish();
}
