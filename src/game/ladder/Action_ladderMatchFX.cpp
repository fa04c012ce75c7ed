#include "game/ladder/Action_ladderMatchFX.h"

Action_ladderMatchFX::Action_ladderMatchFX(UIBase& father) : GameAction("act_ladderFX", father) {
    hide();
}

void Action_ladderMatchFX::fxShow(const LadderLevel& level, std::function<void()> done) {
    level.icon.replace(icon_, *symbols["cont_ladderFX_icon"].getNode(), rtAgent);
    show();
    play("act_matchingFX", std::move(done));
}
