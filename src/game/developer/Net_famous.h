#pragma once

#include <array>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "shell/GameNet.h"

// The fame challenge as its older requests saw it, with a model of levels and boxes of their own. The GM
// panel opens boxes with it; the game's screens use `Net_famousTest`.
class Net_famous : public GameNet {
public:
    void openFamousBox(const Record& args, Answer done) { ask("reward.openFamousBox", args, done); } // boxID
    void getInfo(Answer done = {});
    void getBoxInfo(Answer done = {}); // after getInfo
    void reset(Answer done = {});
    void startGame(const Record& args, Answer done) { ask("famous.startGame", args, done); } // levelID
    void finishGame(const std::string& levelID, const Record& shots, Answer done); // gets the whole reply
    void hit(const Record& args, Answer done) { sendRequest(std::move(done), "famous.hit", args); }
    void giveUp(Answer done) { ask("famous.give_up", Record::table(), done); }
    void refresh(Answer done) { ask("famous.restartGame", Record::table(), done); }
    void introReward(const Record& args, Answer done) { ask("famous.introReward", args, done); }
    void answerQuestion(const Record& args, Answer done) { ask("famous.answerQuestion", args, done); }

    // What the first two bring.
    void take(const Record& famousLevelProgress);
    void takeBoxes(const Record& opened);

    static constexpr int levelsOfCity = 16, levelsOfBox = 4;

    int getCurLevel() const; // 16 at the most; the last one of a box until that is opened
    int getCurCpt() const { return (getCurLevel() + levelsOfBox - 1) / levelsOfBox; }
    double getLevelScore(int level) const;
    void setLevelScore(int level, double score) { levelEntry(level) = score; }
    void addLevelScore(int level, double score) { levelEntry(level) += score; }

    int getLastCity() const;
    const std::string& getLastCityID() const { return info_.lastCity; }
    void setLastCity(std::string id) { info_.lastCity = std::move(id); }
    int getCurCity() const { return curCity_; }
    void setCurCity(int city) { curCity_ = city; }

    struct Box {
        std::string id;
        double boxScore = 0;
        int boxLevel = 1;
        std::optional<double> rewardScore; // of an opened one
    };
    const std::vector<Box>& getBoxDatas() const { return boxes().boxProgress; }
    const std::string& getCurBoxID() const { return box().id; }
    double getBoxScore() const { return box().boxScore; }
    void setBoxScore(double score);
    int getBoxLevel() const { return box().boxLevel; }
    void updateBoxLevel() { box().boxLevel = levelOf(box()); }
    double getBoxBaseScore() const;   // what the box's level needs
    double getBoxLastLvScore() const; // where it began
    // The box is opened, can be opened, or waits for its levels.
    enum class BoxGet { no, can, got };
    BoxGet checkIsCanGetBox() const;
    int getBoxLight() const { return boxes().light.value_or(0); }
    void setBoxLight(int box) { boxes_[curCity_].light = box; }
    bool isCanUpSpecialBox() const { return getCurLevel() == levelsOfCity && getBoxLevel() == 3; }
    bool isSpecialBoxGot() const { return getCurLevel() == levelsOfCity && box().rewardScore.has_value(); }

    int getLife() const { return info_.life; }
    void setLife(int life) { info_.life = life; }
    void addLife(int life) { info_.life += life; }
    int getResetTimes() const { return info_.resetFamousGameChance; }
    void setResetTimes(int times) { info_.resetFamousGameChance = times; }
    bool checkIsReset() const { return info_.resetFamousGameChance > 0; }
    bool checkGetCDReward(const std::string& levelID) const {
        return info_.introLevelRewards.contains(levelID);
    }
    void setGotCDReward(const std::string& levelID) { info_.introLevelRewards.insert(levelID); }
    int getRefreshTimes() const { return info_.restartTimes; }
    void setRefreshTimes(int times) { info_.restartTimes = times; }
    void addRefreshTimes(int times) { info_.restartTimes += times; }
    int getBuyLifeTimes() const { return info_.buyLifeTimes; }
    void setBuyLifeTimes(int times) { info_.buyLifeTimes = times; }
    void addBuyLifeTimes(int times) { info_.buyLifeTimes += times; }

private:
    struct Info {
        std::string lastCity;
        int life = 0, restartTimes = 0, buyLifeTimes = 0, resetFamousGameChance = 0;
        double lastTime = 0;
        std::set<std::string> introLevelRewards;
        std::map<int, std::vector<double>> cities; // the scores of the levels that were played
    };
    struct Boxes {
        std::vector<Box> boxProgress;
        std::optional<int> light; // the last one that was opened
        int curBox = 0;
    };

    void ask(const char* cmd, const Record& args, Answer done) {
        sendRequest(withData(std::move(done)), cmd, args);
    }
    const std::vector<double>& levels() const;
    double& levelEntry(int level);
    const Boxes& boxes() const;
    const Box& box() const; // the current one
    Box& box() { return const_cast<Box&>(std::as_const(*this).box()); }
    static int levelOf(const Box& box);

    Info info_;
    std::map<int, Boxes> boxes_; // by city
    int curCity_ = 0;
};
