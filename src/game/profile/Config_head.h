#pragma once

#include <string>
#include <vector>

#include "game/profile/Templates.h"

struct HeadData {
    static constexpr const char* path = "data.templateData.head.head_";
    explicit HeadData(const Record& record);

    std::string id, name;
    TextureRecord icon;
};

// The head icons.
namespace Config_head {
const HeadData& getHeadData(const std::string& headID);
std::vector<std::string> getHeadIDList(); // those that a player may choose
std::vector<const HeadData*> getHeadDataList(const std::vector<std::string>& ids);
} // namespace Config_head
