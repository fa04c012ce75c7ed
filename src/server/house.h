#pragma once

#include <memory>
#include <vector>

#include "server/Player.h"

namespace server {

// The people of the house: names, heads, cues and figures like anybody's.
std::vector<std::unique_ptr<Player>> makeHouse(GameServer& server);

} // namespace server
