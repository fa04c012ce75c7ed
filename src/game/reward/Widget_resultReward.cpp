#include "game/reward/Widget_resultReward.h"

Widget_resultReward::Widget_resultReward(RtAgent& owner, UIBase& father, const Reward& reward,
                                         const std::string& key)
    : GameWidget(owner, "slt_" + key, father) {
    DisplayNode& place = *symbols["cont_" + key + "_icon"].getNode();
    reward.iconBg.create(place, rtAgent);
    reward.icon.create(place, rtAgent);
    symbols.label("fnt_" + key + "_num").setText(reward.num);
}
