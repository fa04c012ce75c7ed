#pragma once

#include <string>

#include "server/Match.h"

namespace server {

// The figures of a player's card.
void countMatch(Player& player, bool won, const Match::Shots& shots);
void countPraise(Player& player, const std::string& power, int count); // of the last match

} // namespace server
