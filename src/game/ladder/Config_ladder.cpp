#include "game/ladder/Config_ladder.h"

#include <fmt/format.h>

LadderInfo::LadderInfo(const Record& record, std::string playerName)
    : name(std::move(playerName)),
      lv(record["lv"].integer(LadderInfo().lv)),
      star(record["star"].integer()),
      starNum(record["starNum"].integer()),
      winNum(record["winNum"].integer()),
      loseNum(record["loseNum"].integer()),
      totalWinNum(record["totalWinNum"].integer()),
      count(record["count"].number()) {
    if (record.has("rank")) rank = record["rank"].integer();
}

Record LadderInfo::record() const {
    Record record = Record::table({{"lv", lv},
                                   {"star", star},
                                   {"starNum", starNum},
                                   {"winNum", winNum},
                                   {"loseNum", loseNum},
                                   {"totalWinNum", totalWinNum},
                                   {"count", count}});
    if (rank) record.set("rank", *rank);
    return record;
}

LadderLevel::LadderLevel(const Record& record)
    : name(record["basicData"]["name"].text()),
      tips(record["basicData"]["tips"][1].text()),
      tipsSize{record["basicData"]["tips"][2].number(), record["basicData"]["tips"][3].number()},
      icon(record["textureData"]["icon"]),
      iconBg(record["textureData"]["iconBg"]),
      lv(record["ruleData"]["lv"].integer()),
      maxStar(record["ruleData"]["maxStar"].integer()),
      boxLv(record["ruleData"]["boxLv"].integer()) {}

namespace Config_ladder {

const LadderLevel& getLadderLVData(int lv) {
    return templateOf<LadderLevel>(fmt::format("11101{:03}", lv + 1));
}

std::string getLadderDesc() {
    return GameConfig::readTemplate("data.templateData.ladder.ladder_11201001")["basicData"]["desc"].text();
}

} // namespace Config_ladder
