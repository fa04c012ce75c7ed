#include "game/famous/Config_famous.h"

#include <fmt/format.h>

#include <cstdlib>

FamousCity::FamousCity(const Record& record)
    : name(record["basicData"]["name"].text()),
      desc(record["basicData"]["desc"].text()),
      famousBox(textList(record["linkData"]["famousBox"])) {}

namespace {
void readTargets(double (&target)[3], const Record& targets) {
    for (int i = 0; i < 3; ++i) target[i] = targets[fmt::format("target_{}", i + 1)]["score"].number();
}
} // namespace

FamousStage::FamousStage(const Record& record)
    : id(record["basicData"]["id"].text()), balls(record["basicData"]["balls"].integer()) {
    readTargets(target, record["targetData"]);
}

FamousBoxTargets::FamousBoxTargets(const Record& record) {
    const Record& targets = record["targetData"];
    readTargets(target, targets);
    special = targets["target_special"]["score"].number();
}

namespace Config_famous {

std::string cityID(int city) {
    return levelID(city, 17);
}

std::string levelID(int city, int level) {
    return fmt::format("109{:02}{:03}", city, level);
}

int cityOf(const std::string& id) {
    return id.size() == 8 ? std::atoi(id.substr(3, 2).c_str()) : 0;
}

const FamousCity& getCityData(int city) {
    return templateOf<FamousCity>(cityID(city));
}

const FamousStage& getStageData(const std::string& levelID) {
    return templateOf<FamousStage>(levelID);
}

const FamousBoxTargets& getBoxData(const std::string& boxID) {
    return templateOf<FamousBoxTargets>(boxID);
}

} // namespace Config_famous
