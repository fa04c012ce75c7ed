#include "game/profile/Config_talk.h"

#include <algorithm>

TalkPack::TalkPack(const Record& record)
    : id(record["basicData"]["id"].text()),
      name(record["basicData"]["name"].text()),
      desc(record["basicData"]["desc"].text()),
      talkData(textList(record["talkData"])) {}

Talk::Talk(const Record& record)
    : id(record["basicData"]["id"].text()),
      name(record["basicData"]["name"].text()),
      sound(record["basicData"]["sound"].text()),
      tips(record["basicData"]["tips"]) {}

namespace Config_talk {

std::vector<std::string> getTalkPackIDList() {
    return readIdList("data.templateData.global.idIndex.talkPack");
}

std::vector<std::string> getInitialTalkPackIDList() {
    return readIdList("data.templateData.global.idIndex.initialTalkPack");
}

int getTalkPackIdx(const std::string& talkPackID) {
    const std::vector<std::string> ids = getTalkPackIDList();
    auto found = std::find(ids.begin(), ids.end(), talkPackID);
    return found == ids.end() ? 1 : static_cast<int>(found - ids.begin()) + 1;
}

const TalkPack& getTalkPackData(const std::string& talkPackID) {
    return templateOf<TalkPack>(talkPackID);
}

const Talk& getSoundData(const std::string& talkID) {
    return templateOf<Talk>(talkID);
}

} // namespace Config_talk
