#pragma once

#include <memory>
#include <string>
#include <vector>

#include "host/Device.h"
#include "host/Record.h"

// Tells the analytics service what the player does. Only phones have one; elsewhere nothing is sent.
namespace analysismanager {

// An event of the list data/programData/game/game_analysis. `args` may replace its `topic`, `name`, `param`
// and `value`; kinds that carry own data (a count of items, say) take it from there.
void logEvent(const std::string& eventId, const Record& args = {});
// The same for the usual kind: what was done, with what, and how much.
void log(const std::string& eventId, const std::string& param = {}, double value = 0);
void onScreen(const std::string& name);
void setAccount(const std::string& account);

// The services of this phone, in the order in which they are told.
void setConfiguration(std::vector<std::shared_ptr<Analytics>> services);

} // namespace analysismanager
