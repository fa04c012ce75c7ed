#pragma once

#include <map>
#include <string>
#include <vector>

#include "shell/GameNet.h"

// How far the player has come on the master road: `the<Net_master>()`. The server decides on stars, medals
// and rings; this keeps what it said. Until then the first level is open, and nothing else.
class Net_master : public GameNet {
public:
    static constexpr int lastCity = 3, levelsOfCity = 21;

    struct Level { // one that the player has passed
        int star = 0;
        double score = 0;
        bool perfect = false;
    };
    struct Ring {
        std::string ringID, time;
        explicit operator bool() const { return !ringID.empty(); }
    };

    using Rings = std::map<int, Ring>; // by city
    static Rings ringsOf(
        const Record& masterRing); // as the server lists them; cities without one are left out

    // Callbacks get the error first and then the reply's `data`.

    void updateMasterData(Answer callback = {});
    void updateOwnedMasterVideo(Answer callback = {});
    // Reports a played level, or one that a demonstration has played. The data tells {star, perfect, reward};
    // what it brings is credited.
    void passLevel(const std::string& levelID, double score, bool isVideo, Answer callback = {});
    void receiveRing(int city, Answer callback = {}); // it is worn when it is better than the player's
    void buyMasterVideo(const std::string& levelID, Answer callback = {});

    bool known() const;       // false until the progress of this account has been fetched
    bool knowsVideos() const; // likewise the demonstrations that it owns
    // Levels up to the current one are open.
    int getCurCity() const { return current_.city; }
    int getCurLevel() const { return current_.level; }
    // What the ready screen has chosen.
    int getSelectedCity() const { return selected_.city ? selected_.city : 1; }
    int getSelectedLevel() const { return selected_.level ? selected_.level : 1; }
    void setSelectedCity(int city) { selected_.city = city; }
    void setSelectedLevel(int level) { selected_.level = level; }
    void setCurLevel();      // one further
    void addSelectedLevel(); // one further in its city
    std::string getSelectedLevelID() const { return levelID(getSelectedCity(), getSelectedLevel()); }
    std::string getMaxLevelID() const { return levelID(getSelectedCity(), levelsOfCity); }
    static std::string levelID(int city, int level); // 1, 2: "10801002"
    static int cityOf(const std::string& levelID);
    static int levelOf(const std::string& levelID);

    const std::vector<Level>& getLevelsData(int city) const; // in their order
    void setLevelData(int city, int level, const Level& played);
    int getCityStars(int city) const;
    int getCityMedals(int city) const;
    bool getLevelIsPerfect(int city, int level) const;
    bool getLevelIsPaid(int city, int level) const; // its reward has come, with the second star

    int getRingState(int city) const; // 1 owned, 0 may be received, -1 neither
    const Rings& getOwnedRingList() const { return rings_; }
    void setMasterRing(int city, const Ring& ring); // also as one that the player hasn't looked at yet
    void updateRingState(const Record& data);       // where the reply carries it

    bool isHavedVideo(const std::string& levelID) const { return videos_.contains(levelID); }
    void addOwnedMasterVideo(const std::string& levelID) { videos_[levelID] = true; }

private:
    struct Place {
        int city = 0, level = 0;
    };
    void take(const Record& progress);
    void merge(const std::string& levelID, const Record& data);

    std::map<int, std::vector<Level>> levels_; // by city
    Rings rings_;
    std::map<int, bool> canReceive_;
    std::map<std::string, bool> videos_;
    Place current_{1, 1}, selected_;
    std::string account_, videoAccount_; // whose selection it is, and whose demonstrations
};
