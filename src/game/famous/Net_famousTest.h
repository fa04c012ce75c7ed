#pragma once

#include <set>
#include <string>

#include "game/famous/FamousBox.h"
#include "game/famous/FamousLevels.h"
#include "shell/GameNet.h"

// The player's progress in the famous mode, and its requests: `the<Net_famousTest>()`. Until the server has
// told it, the first level of the first city is the current one.
class Net_famousTest : public GameNet {
public:
    // Callbacks get the error first and then the reply's `data`.

    void getInfo(Answer callback = {}); // the levels, then the boxes
    void getBoxInfo(Answer callback = {});
    // The data's `mapData` has the balls' places or the number of a map.
    void startGame(const std::string& levelID, Answer callback = {});
    // With every shot of the level, in order. What it brings is credited. Called back with the whole reply.
    void finishGame(const std::string& levelID, Record hitProgress, Answer callback = {});
    void refresh(Answer callback = {}); // starts the level again, for a price
    void buyLife(Answer callback = {});
    void introReward(const std::string& levelID, Answer callback = {});
    void answerQuestion(const std::string& levelID, const std::string& questionID, int answer,
                        Answer callback = {});
    void openFamousBox(const std::string& boxID, Answer callback = {}); // its rewards are credited
    void reset(Answer callback = {});                                   // all cities from the beginning

    bool isKnown() const { return known_; } // the server has told it
    FamousLevels& getLevelData() { return levels_; }
    FamousBox& getBoxData() { return box_; }
    void updateBoxData(); // for the city that is shown now

    int getLife() const { return std::max(0, life_); }
    int getResetTimes() const { return resetTimes_; }
    bool checkIsReset() const { return resetTimes_ > 0; }
    bool checkGetCDReward(const std::string& levelID) const { return introRewards_.contains(levelID); }
    int getRefreshTimes() const { return refreshTimes_; }
    int getBuyLifeTimes() const { return buyLifeTimes_; }

private:
    void take(const Record& progress);
    void updateLevelData();
    void showLastCity();

    std::string lastCityID_ = "10901017";
    FamousLevels::Cities cities_;
    FamousLevels::Scores boxScores_;
    int life_ = 0, resetTimes_ = 0, refreshTimes_ = 0, buyLifeTimes_ = 0;
    std::set<std::string> introRewards_;

    FamousLevels levels_;
    FamousBox box_;
    bool known_ = false; // the two above have been built from what the server said
};
