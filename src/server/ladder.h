#pragma once

#include "server/Player.h"

namespace server {

// A star won or lost, with the levels that it leads to.
void countLadderMatch(Player& player, bool won);

} // namespace server
