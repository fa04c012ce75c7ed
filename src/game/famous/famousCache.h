#pragma once

#include <string>

#include "host/Record.h"

// The trick shot of a special level stays on this device until it is won or its questions are answered: who
// leaves finds the same one again.
namespace famousCache {
// {levelID, mapId, map}; empty when nothing is kept for this level, or an update has removed its map.
Record load(const std::string& levelID);
void save(const std::string& levelID, const std::string& mapId);
void clear();
} // namespace famousCache
