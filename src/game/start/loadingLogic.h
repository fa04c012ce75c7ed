#pragma once

#include <functional>
#include <string>
#include <vector>

#include "host/Record.h"

// Loads what the next module needs, and lets go of what only the one before it needed.
namespace loadingLogic {

using Templates = std::vector<const Record*>; // see Config_loading
using Tick = std::function<void()>;           // for each entry that has been loaded

// `started` hears how many entries there are, and gives the tick. What `global` names stays for the whole
// run.
void seriesLoad(const Templates& general, const Templates& global,
                const std::function<Tick(size_t total)>& started, std::function<void()> done);

} // namespace loadingLogic
