#include "game/ready/Widget_readyReward.h"

#include <algorithm>

#include "toolkit/ui/Node.h"

Widget_readyReward::Widget_readyReward(RtAgent& owner, UIBase& father, const Drop& reward)
    : GameWidget(owner, "slt_masterReward", father) {
    glow_ = own<Action_rewardIcon>(symbols["nod_masterReward_act_generalFx"]);
    DisplayNode& icon = *symbols["cont_masterReward_icon"].getNode();
    reward.iconBg.create(icon, rtAgent);
    reward.icon.create(icon, rtAgent);
    if (reward.isCurrency) symbols.label("fnt_masterReward_num").setText("×" + numberText(reward.num));
    glow_->playRepeat();

    auto touch = symbols["btn_masterReward_tips"].touchNode();
    touch->catchTouch();
    listeners_ += touch->evTouchDown.add([this, &reward](auto&...) {
        tips_ = own<Widget_itemTips>(rtAgent, symbols["cont_masterReward_unit_itemTips"], reward.tips,
                                     reward.tipsSize);
    });
    listeners_ += touch->evTouchUp.add([this](auto&...) { tips_.reset(); });
}

std::vector<Own<Widget_readyReward>> Widget_readyReward::newRows(RtAgent& owner, UIBase& father,
                                                                 const std::vector<const Drop*>& rewards) {
    constexpr size_t inRow = 3;
    std::vector<Own<Widget_readyReward>> slots;
    for (size_t i = 0; i < rewards.size(); ++i) {
        auto& slot = slots.emplace_back(own<Widget_readyReward>(owner, father, *rewards[i]));
        const size_t row = i / inRow, count = std::min(inRow, rewards.size() - row * inRow);
        const Size size = slot->getSize();
        slot->setPosition(size.w * (double(i % inRow) + 0.5 - double(count) / 2), size.h * double(row));
    }
    return slots;
}
