#include "game/famous/Net_famousTest.h"

#include <utility>

#include "game/famous/Config_famous.h"
#include "game/profile/UserInfo.h"
#include "game/reward/Config_reward.h"
#include "session/experience.h"

void Net_famousTest::getInfo(Answer callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Record& err, const Record& reply) {
            if (err) {
                if (callback) callback(err, {});
                return;
            }
            take(reply["data"]["famousLevelProgress"]);
            getBoxInfo(callback);
        },
        "famous.getLevelProgress");
}

void Net_famousTest::take(const Record& progress) {
    lastCityID_ = progress["lastCity"].text("10901017");
    life_ = progress["life"].integer();
    resetTimes_ = progress["resetFamousGameChance"].integer();
    refreshTimes_ = progress["restartTimes"].integer();
    buyLifeTimes_ = progress["buyLifeTimes"].integer();
    introRewards_.clear();
    for (const Record::Field& level : progress["introLevelRewards"].fields())
        if (level.value.flag()) introRewards_.insert(level.name());
    cities_.clear();
    for (const Record::Field& city : progress["cities"].fields()) {
        std::vector<double>& scores = cities_[city.name()];
        for (const Record& level : city.value["levelProgress"].items())
            if (scores.size() < FamousLevels::levelsOfCity) scores.push_back(level["score"].number());
    }
}

void Net_famousTest::getBoxInfo(Answer callback) {
    auto keep = [this](const Record& data) {
        boxScores_.clear();
        for (const Record::Field& box : data.fields()) boxScores_[box.name()] = box.value.number();
        updateLevelData();
        if (std::exchange(known_, true)) return;
        showLastCity();
        updateBoxData();
    };
    sendRequest(withData(std::move(callback), keep), "reward.getFamousBoxProgress");
}

void Net_famousTest::updateLevelData() {
    levels_.update(boxScores_, lastCityID_, cities_);
}

void Net_famousTest::showLastCity() {
    levels_.setCurCity(levels_.lastCity());
}

void Net_famousTest::updateBoxData() {
    box_ = {levels_.curBoxID(), levels_.boxExp(), levels_.getBoxScore()};
}

void Net_famousTest::startGame(const std::string& levelID, Answer callback) {
    sendRequest(withData(std::move(callback)), "famous.startGame", Record::table({{"levelID", levelID}}));
}

void Net_famousTest::finishGame(const std::string& levelID, Record hitProgress, Answer callback) {
    auto keep = [levelID, callback = std::move(callback)](const Record& err, const Record& verdict) {
        if (!err) {
            Config_reward::updateReward(Config_reward::getRewardList(verdict["reward"]));
            the<UserInfo>().updateExp(experience::fame, Config_famous::cityOf(levelID),
                                      verdict["result"].text());
        }
        if (callback) callback(err, verdict);
    };
    sendRequest(keep, "famous.finishGame",
                Record::table({{"hitProgress", std::move(hitProgress)}, {"levelID", levelID}}));
}

void Net_famousTest::refresh(Answer callback) {
    auto keep = [this](const Record& data) {
        the<UserInfo>().updateUserInfo(data);
        ++refreshTimes_;
    };
    sendRequest(withData(std::move(callback), keep), "famous.restartGame");
}

void Net_famousTest::buyLife(Answer callback) {
    auto keep = [this](const Record& data) {
        the<UserInfo>().updateUserInfo(data);
        life_ = data["life"].integer();
        buyLifeTimes_ = data["buyLifeTimes"].integer(buyLifeTimes_ + 1); // some cost nothing
    };
    sendRequest(withData(std::move(callback), keep), "shop.buyLife");
}

void Net_famousTest::introReward(const std::string& levelID, Answer callback) {
    auto keep = [this, levelID](const Record& reward) {
        introRewards_.insert(levelID);
        the<UserInfo>().testAddCurrency(reward["type"].text(), reward["num"].number());
    };
    sendRequest(withData(std::move(callback), keep), "famous.introReward",
                Record::table({{"levelID", levelID}}));
}

void Net_famousTest::answerQuestion(const std::string& levelID, const std::string& questionID, int answer,
                                    Answer callback) {
    sendRequest(withData(std::move(callback)), "famous.answerQuestion",
                Record::table({{"levelID", levelID}, {"questionID", questionID}, {"answer", answer}}));
}

void Net_famousTest::openFamousBox(const std::string& boxID, Answer callback) {
    auto keep = [this, boxID](const Record& data) {
        Config_reward::updateReward(Config_reward::getRewardList(data["reward"]));
        boxScores_[boxID] = box_.exp;
        lastCityID_ = data["lastCity"].text(lastCityID_);
        updateLevelData();
    };
    sendRequest(withData(std::move(callback), keep), "reward.openFamousBox",
                Record::table({{"boxID", boxID}}));
}

// The boxes follow; when they don't come, what is known of them stays.
void Net_famousTest::reset(Answer callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Record& err, const Record& reply) {
            if (err) {
                if (callback) callback(err, {});
                return;
            }
            take(reply["data"]["famousLevelProgress"]);
            updateLevelData();
            showLastCity();
            getBoxInfo([this, callback](const Record&, const Record&) {
                updateBoxData();
                if (callback) callback({}, {});
            });
        },
        "famous.reset");
}
