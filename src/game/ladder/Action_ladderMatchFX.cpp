#include "game/ladder/Action_ladderMatchFX.h"

Action_ladderMatchFX::Action_ladderMatchFX(UIBase& father) : GameAction("act_ladderFX", father) {
    hide();
}

void Action_ladderMatchFX::fxShow(const LadderLevel* level, std::function<void()> done) {
    if (icon_) icon_->remove();
    icon_ = level ? level->icon.create(*symbols["cont_ladderFX_icon"].getNode(), rtAgent) : nullptr;
    show();
    play("act_matchingFX", std::move(done));
}
