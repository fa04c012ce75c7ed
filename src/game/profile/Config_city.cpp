#include "game/profile/Config_city.h"

CityData::CityData(const Record& record)
    : id(record["basicData"]["id"].text()),
      name(record["basicData"]["name"].text()),
      show(record["textureData"]["show"]),
      famousBox(textList(record["linkData"]["famousBox"])) {}

namespace Config_city {

std::vector<std::string> getCitysIDList() {
    return readIdList("data.templateData.global.idIndex.city");
}

const CityData& getCityData(const std::string& cityID) {
    return templateOf<CityData>(cityID);
}

std::vector<const CityData*> getAllCityDatas() {
    return templatesOf<CityData>(getCitysIDList());
}

const Record& getCityResList() {
    return GameConfig::readTemplate("data.templateData.global.imgIndex.createroleCity");
}

} // namespace Config_city
