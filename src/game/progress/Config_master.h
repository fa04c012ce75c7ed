#pragma once

#include <string>
#include <vector>

#include "game/profile/Templates.h"
#include "game/reward/Drop.h"
#include "session/MapData.h"

struct RingData {
    static constexpr const char* path = "data.templateData.ring.ring_";
    explicit RingData(const Record& record);

    std::string id, name;
    TextureRecord icon;
};

struct MasterCity {
    static constexpr const char* path = "data.templateData.master.master_";
    explicit MasterCity(const Record& record);

    std::string name, desc; // desc: the rules, in coloured lines
    std::string ringID;     // what the city awards
    int perfectNum = 0;     // for that many medals
};

struct MasterLevel {
    static constexpr const char* path = "data.templateData.masterStage.masterStage_";
    explicit MasterLevel(const Record& record);

    std::string id, name, mapID;
    Price price; // of its demonstration
    std::vector<const Drop*> rewards;
};

// The definitions of the master road, and of the rings that it awards.
namespace Config_master {
const MasterCity& getCityData(int city);
const char* moduleOf(int city); // in which its levels are played
const MasterLevel& getLevelData(const std::string& levelID);
const MapData& getMapData(const std::string& mapID);
std::string getSpeechID(const std::string& pack); // one of the lines that the coach has for a moment

const RingData& getRingdata(const std::string& ringID);
std::vector<std::string> getRingIDList(); // by city; the last one stands for no ring
std::vector<const RingData*> getRingDataList(const std::vector<std::string>& ids);
} // namespace Config_master
