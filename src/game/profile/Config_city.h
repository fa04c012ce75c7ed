#pragma once

#include <string>
#include <vector>

#include "game/profile/Templates.h"

struct CityData {
    static constexpr const char* path = "data.templateData.city.city_";
    explicit CityData(const Record& record);

    std::string id, name;
    TextureRecord show;
    std::vector<std::string> famousBox; // none in the last city
};

// The cities of role creation, the famous mode and the master road.
namespace Config_city {
std::vector<std::string> getCitysIDList();
const CityData& getCityData(const std::string& cityID);
std::vector<const CityData*> getAllCityDatas();
// The cards of role creation: `path` of their sheet, and in `sprite` the frame by city id.
const Record& getCityResList();
} // namespace Config_city
