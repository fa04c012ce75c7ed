#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

// How far the player has come in the famous mode, seen from the city that is shown: which level comes next,
// which box its levels fill, and whether that can be opened. Four levels fill a box; the last of them is
// special, and stays the current one until the box has been opened.
class FamousLevels {
public:
    static constexpr int levelsOfCity = 16, levelsOfBox = 4, boxesOfCity = 4;
    enum class BoxState { undone, done, received };

    using Scores = std::map<std::string, double>;              // what the opened boxes held, by their ids
    using Cities = std::map<std::string, std::vector<double>>; // the scores of the levels done, by city id
    void update(Scores boxScores, const std::string& lastCityID, Cities cities);

    std::string lastCityID = "10901017"; // the furthest that the player has reached
    int lastCity() const;
    int curCity() const { return curCity_; } // the one that is shown
    void setCurCity(int city);
    std::string curCityID() const;

    int curLevel() const; // from 1; 17 when the city is through
    std::string curLevelID() const;
    int lastLevel = 1; // the current one when the player last saw the city
    bool isScore() const { return lastLevel != curLevel(); }
    bool isPassCity() const { return curLevel() >= levelsOfCity; }
    double getLevelScore(int level) const; // 0 when it isn't done

    int curBox() const; // from 1
    std::string curBoxID() const;
    BoxState boxState() const;
    double boxExp() const;                  // what its levels have scored
    std::optional<double> isBoxGet() const; // what it held when it was opened
    // What lifts the last box of a city that is through to its highest level, if its own levels have filled
    // it: all that the city's boxes held. Else 0.
    double getBoxScore() const;
    std::array<std::optional<double>, boxesOfCity - 1> getBoxScoreList() const; // of the boxes before it

private:
    const std::vector<double>& scores() const;
    std::string boxID(int box) const;
    std::optional<double> opened(int box) const;

    Scores boxScores_;
    Cities cities_;
    int curCity_ = 1;
};
