#include "game/reward/Drop.h"

Drop::Drop(const Record& record)
    : id(record["basicData"]["id"].text()),
      name(record["basicData"]["name"].text()),
      icon(record["textureData"]["icon"]),
      iconBg(record["textureData"]["iconBg"]),
      isCurrency(record["dropData"]["isCurrency"].flag()),
      num(record["dropData"]["num"][1][1].number(1)) {
    const Record& tip = record["basicData"]["tips"];
    if (tip.isText()) { // the sentence of a VIP card
        tips = tip.text();
        tipsSize = {340, 80};
    } else {
        tips = isCurrency ? fill(tip[1].text(), {num}) : tip[1].text();
        tipsSize = {tip[2].number(), tip[3].number()};
    }
}

std::vector<const Drop*> dropsOf(const Record& rewards) {
    std::vector<const Drop*> drops;
    for (const Record& reward : rewards.items())
        for (const Record& row :
             GameConfig::readTemplateByID(reward["rewardId"].text())["rewardData"].items())
            drops.push_back(&templateOf<Drop>(row[1].text()));
    return drops;
}
