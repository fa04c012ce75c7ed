#pragma once

#include <string>

namespace Config_exp {
// The experience that a finished game gives. System: 1 master road, 2 club, 3 famous mode, 5 ladder; level:
// the city or ladder level played; result: "win" or "lose".
int getRewardExp(int sysID, int level, const std::string& result);
// What a player needs to leave the level; 0 when there is no higher one.
int getUpgradeExp(int level);
} // namespace Config_exp
