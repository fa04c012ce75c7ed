#pragma once

#include <string>

#include "game/reward/Reward.h"
#include "shell/GameWidget.h"

// A reward that has been won, with its amount, in the layout "slt_" and the key.
class Widget_resultReward : public GameWidget {
public:
    Widget_resultReward(RtAgent& owner, UIBase& father, const Reward& reward, const std::string& key);
};
