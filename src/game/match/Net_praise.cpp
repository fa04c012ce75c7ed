#include "game/match/Net_praise.h"

#include <utility>

Record PraiseReport::record() const {
    Record byPlayer, byType;
    for (size_t player = 0; player < praiseLevelList.size(); ++player) {
        Record counts = Record::list();
        for (int count : praiseLevelList[player]) counts.append(count);
        byPlayer.set(std::to_string(player), counts);
    }
    for (size_t type = 0; type < praiseTypeList.size(); ++type)
        byType.set(std::to_string(type), praiseTypeList[type]);
    return Record::table({{"praiseLevelList", byPlayer}, {"praiseTypeList", byType}});
}

void Net_praise::clubPraiseReward(const std::string& clubID, const PraiseReport& report, Answer callback) {
    sendRequest(withData(std::move(callback)), "praise.clubPraiseReward",
                Record::table({{"levelID", clubID}, {"praiseInfo", report.record()}}));
}

void Net_praise::guideClubPraiseReward(const std::string& clubID, const PraiseReport& report,
                                       Answer callback) {
    sendRequest(withData(std::move(callback)), "praise.guideClubPraiseReward",
                Record::table({{"levelID", clubID}, {"praiseInfo", report.record()}}));
}
