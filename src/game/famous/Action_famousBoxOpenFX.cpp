#include "game/famous/Action_famousBoxOpenFX.h"

Action_famousBoxOpenFX::Action_famousBoxOpenFX(UIBase& father, const Reward& reward)
    : GameAction("act_famous_boxopen_05", father) {
    hide();
    reward.icon.create(*symbols["nod_icon"].getNode(), rtAgent);
    symbols.label("text_icon_name").setText(reward.isCurrency ? "x" + numberText(reward.num) : reward.name);
}

void Action_famousBoxOpenFX::appear(std::function<void()> done) {
    show();
    play("act_glowlight_appear", std::move(done));
}

void Action_famousBoxOpenFX::disappear(std::function<void()> done) {
    show();
    play("act_glowlight_disappear", std::move(done));
}

void Action_famousBoxOpenFX::wait() {
    show();
    timeline().repeatAction("act_glowlight_wait");
}
