#include "game/master/Config_master.h"

RingData::RingData(const Record& record)
    : id(record["basicData"]["id"].text()),
      name(record["basicData"]["name"].text()),
      icon(record["textureData"]["icon"]) {}

namespace Config_master {

const RingData& getRingdata(const std::string& ringID) {
    return templateOf<RingData>(ringID);
}

std::vector<std::string> getRingIDList() {
    return readIdList("data.templateData.global.idIndex.ringIcon");
}

std::vector<const RingData*> getRingDataList(const std::vector<std::string>& ids) {
    std::vector<const RingData*> rings;
    for (const std::string& id : ids) rings.push_back(&getRingdata(id));
    return rings;
}

} // namespace Config_master
