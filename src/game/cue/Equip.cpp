#include "game/cue/Equip.h"

#include <cstdlib>

namespace {
constexpr int oneQuality = 10'000'000, pastTheLast = 60'000'000;

int digit(const std::string& id, size_t place) {
    return place <= id.size() && id[place - 1] >= '0' && id[place - 1] <= '9' ? id[place - 1] - '0' : 0;
}
} // namespace

const Equip& Equip::getEquipByID(const std::string& id) {
    return templateOf<Equip>(id);
}

Equip::Equip(const Record& record)
    : id(record["basicData"]["id"].text()),
      name(record["basicData"]["name"].text()),
      desc(record["basicData"]["desc"].text()),
      tips(record["basicData"]["tips"]),
      quality(digit(id, 1)),
      position(digit(id, 5)),
      property(partFigures(record)),
      iconBg(record["textureData"]["iconBg"]),
      icon(record["textureData"]["icon"]),
      nCue(record["textureData"]["nCue"]),
      sCue(record["textureData"]["sCue"]),
      battle(record["textureData"]["battle"]) {}

std::string Equip::getUpgradeID(int steps) const {
    const long further = std::atol(id.c_str()) + static_cast<long>(steps) * oneQuality;
    return !id.empty() && further < pastTheLast ? std::to_string(further) : "";
}

std::shared_ptr<Picture> Equip::createIconWithBg(DisplayNode& node, RtAgent& agent) const {
    auto background = iconBg.create(node, agent);
    icon.create(background ? *background : node, agent);
    return background;
}
