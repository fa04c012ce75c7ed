#include "game/shop/Config_recharge.h"

#include <algorithm>

ExchangeData::ExchangeData(const Record& record)
    : id(record["basicData"]["id"].text()),
      num(record["goodsData"]["num"].number()),
      tips(record["basicData"]["tips"]) {
    for (const Record& step : record["basicData"]["price"][2].items()) price.push_back(step.number());
}

double ExchangeData::priceAfter(int times) const {
    return price.empty() ? 0 : price[std::min<size_t>(std::max(times, 0), price.size() - 1)];
}

GemPack::GemPack(const Record& record)
    : id(record["basicData"]["id"].text()),
      name(record["basicData"]["name"].text()),
      desc(record["basicData"]["desc"].text()),
      num(record["basicData"]["num"].number()),
      price(record["basicData"]["price"][2].number()),
      tips(record["basicData"]["tips"]),
      iconBg(record["textureData"]["iconBg"]),
      icon(record["textureData"]["icon"]) {}

std::vector<std::string> Config_recharge::getBuyDiamondIDList() {
    return readIdList("data.templateData.global.idIndex.diamond");
}

std::vector<VipPrivilege> Config_recharge::getVipDescs() {
    std::vector<VipPrivilege> all;
    for (const Record& entry : GameConfig::readTemplate("data.templateData.global.vipDesc.vipDesc").items())
        all.push_back({entry["basicData"]["name"].text(), entry["basicData"]["desc"].text(),
                       TextureRecord(entry["textureData"]["icon"])});
    return all;
}
