#include "game/developer/Net_famous.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

#include "game/famous/Config_famous.h"
#include "game/profile/Config_city.h"
#include "host/print.h"

void Net_famous::getInfo(Answer done) {
    ask("famous.getLevelProgress", Record::table(), [this, done](const Record& err, const Record& data) {
        if (!err) take(data["famousLevelProgress"]);
        if (!err && curCity_ == 0) curCity_ = getLastCity();
        if (done) done(err, {});
    });
}

void Net_famous::getBoxInfo(Answer done) {
    ask("reward.getFamousBoxProgress", Record::table(), [this, done](const Record& err, const Record& data) {
        if (!err) takeBoxes(data);
        if (done) done(err, {});
    });
}

void Net_famous::reset(Answer done) {
    ask("famous.reset", Record::table(), [this, done](const Record& err, const Record& data) {
        if (err) {
            if (done) done(err, {});
            return;
        }
        take(data["famousLevelProgress"]);
        getBoxInfo(done);
    });
}

void Net_famous::finishGame(const std::string& levelID, const Record& shots, Answer done) {
    sendRequest(std::move(done), "famous.finishGame",
                Record::table({{"hitProgress", shots}, {"levelID", levelID}}));
}

void Net_famous::take(const Record& progress) {
    info_ = {};
    info_.lastCity = progress["lastCity"].text();
    info_.life = progress["life"].integer();
    info_.lastTime = progress["lastTime"].number();
    info_.restartTimes = progress["restartTimes"].integer();
    info_.buyLifeTimes = progress["buyLifeTimes"].integer();
    info_.resetFamousGameChance = progress["resetFamousGameChance"].integer();
    for (const Record::Field& level : progress["introLevelRewards"].fields())
        if (level.value.flag()) info_.introLevelRewards.insert(level.name());
    for (const Record::Field& city : progress["cities"].fields())
        for (const Record& level : city.value["levelProgress"].items())
            info_.cities[Config_famous::cityOf(city.name())].push_back(level["score"].number());
}

void Net_famous::takeBoxes(const Record& opened) {
    boxes_.clear();
    for (const CityData* data : Config_city::getAllCityDatas()) {
        const int city = Config_famous::cityOf(data->id);
        if (data->famousBox.empty()) continue;
        Boxes& boxes = boxes_[city];
        const std::vector<double>& scores = info_.cities[city];
        double rewards = 0;
        for (const std::string& id : data->famousBox) {
            const int number = int(boxes.boxProgress.size()) + 1;
            const size_t begin = std::min(scores.size(), size_t(number - 1) * levelsOfBox);
            const size_t end = std::min(scores.size(), begin + levelsOfBox);
            Box box;
            box.id = id;
            box.boxScore = std::min(std::accumulate(scores.begin() + begin, scores.begin() + end, 0.0),
                                    Config_famous::getBoxData(id).target[2]);
            box.boxLevel = levelOf(box);
            if (opened.has(id)) {
                box.rewardScore = opened[id].number();
                rewards += *box.rewardScore;
                boxes.light = number;
                boxes.curBox = number == int(data->famousBox.size()) ? number : 0;
            } else {
                boxes.light = boxes.light.value_or(0);
                if (boxes.curBox == 0) boxes.curBox = number;
            }
            boxes.boxProgress.push_back(std::move(box));
        }
        if (scores.size() != levelsOfCity) continue;
        Box& current = boxes.boxProgress.at(boxes.curBox - 1);
        current.boxScore += rewards;
        current.boxLevel = levelOf(current);
    }
}

int Net_famous::levelOf(const Box& box) {
    const FamousBoxTargets& targets = Config_famous::getBoxData(box.id);
    if (targets.special > 0 && box.boxScore >= targets.target[2] + targets.special) return 4;
    for (int level = 3; level > 1; --level)
        if (box.boxScore >= targets.target[level - 1]) return level;
    return 1;
}

const std::vector<double>& Net_famous::levels() const {
    static const std::vector<double> none;
    auto found = info_.cities.find(curCity_);
    return found == info_.cities.end() ? none : found->second;
}

double& Net_famous::levelEntry(int level) {
    std::vector<double>& scores = info_.cities[curCity_];
    if (level < 1 || level > levelsOfCity) throw std::out_of_range("no level " + std::to_string(level));
    if (int(scores.size()) < level) scores.resize(level);
    return scores[level - 1];
}

const Net_famous::Boxes& Net_famous::boxes() const {
    static const Boxes none;
    auto found = boxes_.find(curCity_);
    return found == boxes_.end() ? none : found->second;
}

const Net_famous::Box& Net_famous::box() const {
    if (boxes().curBox == 0) throw std::logic_error("the boxes are not known yet");
    return boxes().boxProgress.at(boxes().curBox - 1);
}

int Net_famous::getLastCity() const {
    return Config_famous::cityOf(info_.lastCity);
}

int Net_famous::getCurLevel() const {
    print("=============curCity:{}\n", curCity_);
    const int played = int(levels().size());
    if (played == 0 || played % levelsOfBox != 0) return played + 1;
    const size_t box = played / levelsOfBox;
    const bool opened = box <= getBoxDatas().size() && getBoxDatas()[box - 1].rewardScore.has_value();
    return opened ? std::min(played + 1, levelsOfCity) : played;
}

double Net_famous::getLevelScore(int level) const {
    return level >= 1 && level <= int(levels().size()) ? levels()[level - 1] : 0;
}

void Net_famous::setBoxScore(double score) {
    box().boxScore = score;
    updateBoxLevel();
}

double Net_famous::getBoxLastLvScore() const {
    const FamousBoxTargets& targets = Config_famous::getBoxData(getCurBoxID());
    return getBoxLevel() >= 3 ? targets.target[2] : getBoxLevel() == 2 ? targets.target[1] : 0;
}

double Net_famous::getBoxBaseScore() const {
    const FamousBoxTargets& targets = Config_famous::getBoxData(getCurBoxID());
    if (getBoxLevel() >= 3) return targets.special;
    return targets.target[getBoxLevel() == 2 ? 2 : 1] - getBoxLastLvScore();
}

Net_famous::BoxGet Net_famous::checkIsCanGetBox() const {
    if (box().rewardScore) return BoxGet::got;
    const int level = getCurLevel();
    return level % levelsOfBox == 0 && level <= int(levels().size()) ? BoxGet::can : BoxGet::no;
}
