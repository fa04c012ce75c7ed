#pragma once

#include <string>

namespace Config_exp {
// The experience that a finished game gives: see `experience`.
int getRewardExp(int sysID, int level, const std::string& result);
// What a player needs to leave the level; 0 when there is no higher one.
int getUpgradeExp(int level);
} // namespace Config_exp
