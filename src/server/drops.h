#pragma once

#include <string>

#include "host/Record.h"

namespace server {

class Player;

// Gives the player what the drop template grants: an amount, a part, or VIP days. The answer is the row that
// tells the client of it: {itemID, num, id, isCurrency, type}.
Record grantDrop(Player& player, const std::string& dropID);

} // namespace server
