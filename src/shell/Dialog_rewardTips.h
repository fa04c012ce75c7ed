#pragma once

#include <string>
#include <vector>

#include "shell/Dialog_pushTips.h"

// The toast after a reward or a purchase.
class Dialog_rewardTips : public Dialog_pushTips {
public:
    explicit Dialog_rewardTips(const std::vector<std::string>& rewards, // a line each
                               const std::string& headline = "兑换成功");
    Dialog_rewardTips(double num, const std::string& goods); // bought
};
