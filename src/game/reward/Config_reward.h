#pragma once

#include "host/Record.h"

// What the server grants, as rows {itemID, num, id, isCurrency, type}.
namespace Config_reward {
// For each row its item's template with the grant in `serverData` {itemID, num, dropID, isCurrency, type}:
// what reward cells and toasts show.
Record getRewardList(const Record& rows);
// Adds such rewards to the player's holdings.
void updateReward(const Record& rewards);
} // namespace Config_reward
