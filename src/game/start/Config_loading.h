#pragma once

#include <string>
#include <vector>

#include "host/Record.h"

// What a module needs before it starts, by its key.
namespace Config_loading {
// The templates {resList, ccsList, aniList}: pictures and sounds, layouts, and sprite sheets as {sheet, frame
// rate, grouping}. "globalList" names what stays for the whole run. A key without a row throws.
std::vector<const Record*> getLoadingList(const std::string& moudle);

struct Tips {
    std::vector<std::string> desc;
    double delayTime; // seconds between two
};
Tips getTipsList();
} // namespace Config_loading
