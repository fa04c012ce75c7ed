#pragma once

#include <string>
#include <vector>

#include "game/profile/Templates.h"

// A city of the famous mode.
struct FamousCity {
    static constexpr const char* path = "data.templateData.famous.famous_";
    explicit FamousCity(const Record& record);

    std::string name, desc;             // desc: the rules
    std::vector<std::string> famousBox; // the ids of its boxes, in their order
};

// One level: it racks so many balls, or is a trick shot with balls of its own.
struct FamousStage {
    static constexpr const char* path = "data.templateData.famousStage.famousStage_";
    explicit FamousStage(const Record& record);

    std::string id;
    int balls;        // 0: a trick shot
    double target[3]; // the scores that pass it, win its chips, and win its pieces
    bool isSpecial() const { return balls == 0; }
};

// What a treasure box asks for.
struct FamousBoxTargets {
    static constexpr const char* path = "data.templateData.famousBox.famousBox_";
    explicit FamousBoxTargets(const Record& record);

    double target[3]; // the scores that lift it to levels 1, 2 and 3
    double special;   // to level 4: only the last box of a city gets there
};

namespace Config_famous {
// Levels are counted from 1 to 16 in each of the cities 1 to 7.
std::string cityID(int city);             // 1: "10901017"
std::string levelID(int city, int level); // 1, 2: "10901002"
int cityOf(const std::string& id);        // of either; 0 when it is neither
const FamousCity& getCityData(int city);
const FamousStage& getStageData(const std::string& levelID);
const FamousBoxTargets& getBoxData(const std::string& boxID);
} // namespace Config_famous
