/*
 * Puts the reward or the purchase into the {text, width, height} record of a toast and shows it
 * with no delay.
 */
#include "shell/Dialog_rewardTips.h"

#include <algorithm>

namespace {

Record compose(const std::vector<std::string>& rewards, std::string text) {
    for (const std::string& reward : rewards) text += "\n" + reward;
    // Twenty units for each line under the headline: three rewards give 120, and an empty list
    // gets the same 80 as one reward.
    return Record::list({text, 300, 60 + 20 * std::max<size_t>(1, rewards.size())});
}

} // namespace

Dialog_rewardTips::Dialog_rewardTips(const std::vector<std::string>& rewards, const std::string& headline)
    : Dialog_pushTips(compose(rewards, headline), 0) {}

Dialog_rewardTips::Dialog_rewardTips(double num, const std::string& goods)
    : Dialog_pushTips(Record::list({"购买成功，您已获得\n" + numberText(num) + " " + goods, 240, 80}), 0) {}
