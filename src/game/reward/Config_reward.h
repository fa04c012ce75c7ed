#pragma once

#include <string>
#include <vector>

#include "game/reward/Reward.h"

// What the server grants, as rows {itemID, num, id, isCurrency, type}.
namespace Config_reward {
std::vector<Reward> getRewardList(const Record& rows);
// Adds them to the player's holdings. Experience, coins and famous lives come with the server's own replies.
void updateReward(const std::vector<Reward>& rewards);
// The same in a toast.
void showRewardTips(const std::vector<Reward>& rewards, const std::string& headline = "兑换成功");
} // namespace Config_reward
