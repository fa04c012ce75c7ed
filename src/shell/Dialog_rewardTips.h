#pragma once

#include "shell/Dialog_pushTips.h"

// The toast after a reward or a purchase, which composes its text itself.
class Dialog_rewardTips : public Dialog_pushTips {
public:
    // A list of reward items, or the record of shop goods.
    explicit Dialog_rewardTips(const Record& reward);
};
