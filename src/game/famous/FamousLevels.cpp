#include "game/famous/FamousLevels.h"

#include <algorithm>
#include <utility>

#include "game/famous/Config_famous.h"

void FamousLevels::update(Scores boxScores, const std::string& cityID, Cities cities) {
    boxScores_ = std::move(boxScores);
    lastCityID = cityID;
    cities_ = std::move(cities);
}

int FamousLevels::lastCity() const {
    return std::max(1, Config_famous::cityOf(lastCityID));
}

void FamousLevels::setCurCity(int city) {
    curCity_ = city;
    lastLevel = curLevel();
}

std::string FamousLevels::curCityID() const {
    return Config_famous::cityID(curCity_);
}

std::string FamousLevels::curLevelID() const {
    return Config_famous::levelID(curCity_, curLevel());
}

std::string FamousLevels::curBoxID() const {
    return boxID(curBox());
}

const std::vector<double>& FamousLevels::scores() const {
    static const std::vector<double> none;
    auto found = cities_.find(curCityID());
    return found == cities_.end() ? none : found->second;
}

std::string FamousLevels::boxID(int box) const {
    const std::vector<std::string>& ids = Config_famous::getCityData(curCity_).famousBox;
    return box <= static_cast<int>(ids.size()) ? ids[box - 1] : "";
}

std::optional<double> FamousLevels::opened(int box) const {
    auto found = boxScores_.find(boxID(box));
    return found == boxScores_.end() ? std::nullopt : std::optional(found->second);
}

int FamousLevels::curLevel() const {
    const int done = static_cast<int>(scores().size());
    const bool boxWaits = done > 0 && done % levelsOfBox == 0 && !opened(done / levelsOfBox);
    return boxWaits ? done : done + 1;
}

int FamousLevels::curBox() const {
    return std::min((curLevel() - 1) / levelsOfBox + 1, boxesOfCity);
}

double FamousLevels::getLevelScore(int level) const {
    return level > 0 && level <= static_cast<int>(scores().size()) ? scores()[level - 1] : 0;
}

double FamousLevels::boxExp() const {
    double sum = 0;
    for (int last = curBox() * levelsOfBox, level = last - levelsOfBox + 1; level <= last; ++level)
        sum += getLevelScore(level);
    return sum;
}

std::optional<double> FamousLevels::isBoxGet() const {
    return opened(curBox());
}

FamousLevels::BoxState FamousLevels::boxState() const {
    if (isBoxGet()) return BoxState::received;
    const int level = curLevel();
    const bool special = level % levelsOfBox == 0;
    return special && level <= static_cast<int>(scores().size()) ? BoxState::done : BoxState::undone;
}

double FamousLevels::getBoxScore() const {
    if (!isPassCity() || boxState() == BoxState::undone) return 0;
    if (boxExp() < Config_famous::getBoxData(curBoxID()).target[2]) return 0;
    double sum = 0;
    for (int box = 1; box <= boxesOfCity; ++box) sum += opened(box).value_or(0);
    return sum;
}

std::array<std::optional<double>, 3> FamousLevels::getBoxScoreList() const {
    return {opened(1), opened(2), opened(3)};
}
