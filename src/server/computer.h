#pragma once

#include <functional>

#include "server/Player.h"

namespace server {

// Plays a match for a player of the house: it looks around with the aim, sets the spin, waits and strikes,
// through the same messages as anybody. Skill: from 0, who makes two of five open shots, to 1.
std::function<void(const Record& push)> newComputer(Player& player, double skill);

} // namespace server
