#pragma once

#include "server/Player.h"

namespace server {

// A star won or lost, with the levels that it leads to.
void countLadderMatch(Player& player, bool won);

// The player's last matches belong to a week that is over.
bool isWeekToSettle(const Player& player);

} // namespace server
