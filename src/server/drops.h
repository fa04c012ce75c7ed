#pragma once

#include <string>

#include "host/Record.h"

namespace server {

class GameServer;
class Player;

// One of rows {what, probability}.
const Record& draw(GameServer& server, const Record& rows);

// What the drop template grants this time: an amount, a part, or VIP days, as the row that tells a client of
// it: {itemID, num, id, isCurrency, type}. Nothing is paid yet.
Record rollDrop(GameServer& server, const std::string& dropID);
// Everything that a reward template lists.
Record rollReward(GameServer& server, const std::string& rewardID);
Record rollRewards(GameServer& server, const Record& list); // of {rewardId}
void grant(Player& player, const Record& row);
Record grantAll(Player& player, Record rows); // and tells them again, for the reply

} // namespace server
