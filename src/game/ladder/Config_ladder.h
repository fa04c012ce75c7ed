#pragma once

#include <optional>
#include <string>

#include "game/profile/Templates.h"
#include "host/Geometry.h"

// Where a player stands on the ladder, as the server tells it: the own record, or an opponent's.
struct LadderInfo {
    LadderInfo() = default;
    explicit LadderInfo(const Record& record, std::string name = {});
    Record record() const;

    std::string name;          // the player's
    int lv = 15;               // from 15 up to 0; 16 stands for an opponent who isn't known yet
    int star = 0, starNum = 0; // in this level, and in all
    int winNum = 0, loseNum = 0, totalWinNum = 0;
    double count = 0;        // a percentage
    std::optional<int> rank; // only at the top
};

struct LadderLevel {
    static constexpr const char* path = "data.templateData.ladderLv.ladderLv_";
    explicit LadderLevel(const Record& record);

    std::string name, tips;
    Size tipsSize;
    TextureRecord icon, iconBg;
    int lv = 0, maxStar = 0; // stars that fill it; none at the top
    int boxLv = 0;           // its reward box, from 0
};

// The levels of the ladder.
namespace Config_ladder {
const LadderLevel& getLadderLVData(int lv);
std::string getLadderDesc(); // the rules
} // namespace Config_ladder
