#include "game/profile/Config_head.h"

HeadData::HeadData(const Record& record)
    : id(record["basicData"]["id"].text()),
      name(record["basicData"]["name"].text()),
      icon(record["textureData"]["icon"]) {}

namespace Config_head {

const HeadData& getHeadData(const std::string& headID) {
    return templateOf<HeadData>(headID);
}

std::vector<std::string> getHeadIDList() {
    return readIdList("data.templateData.global.idIndex.headIcon");
}

std::vector<const HeadData*> getHeadDataList(const std::vector<std::string>& ids) {
    return templatesOf<HeadData>(ids);
}

} // namespace Config_head
