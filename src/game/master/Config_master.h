#pragma once

#include <string>
#include <vector>

#include "game/profile/Templates.h"

struct RingData {
    static constexpr const char* path = "data.templateData.ring.ring_";
    explicit RingData(const Record& record);

    std::string id, name;
    TextureRecord icon;
};

// The definitions of the master road, and of the rings that it awards.
namespace Config_master {
const RingData& getRingdata(const std::string& ringID);
std::vector<std::string> getRingIDList(); // by city; the last one stands for no ring
std::vector<const RingData*> getRingDataList(const std::vector<std::string>& ids);
} // namespace Config_master
