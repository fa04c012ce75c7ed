#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/table/Logic_gameTable.h"

// A kind of ball: red ones bring points, black ones nothing, and a coloured one opens the next level.
struct PeakBall {
    static constexpr const char* path = "data.templateData.peak.ball_";
    explicit PeakBall(const Record& record);

    std::string color; // "red", "black" or "colour"
    double score;
    std::string skin() const;
};

// What a level adds to the table.
struct PeakLevel {
    static constexpr const char* path = "data.templateData.peak.level_";
    explicit PeakLevel(const Record& record);

    std::vector<std::pair<std::string, int>> ballsNum; // by kind
    std::vector<double> layers;                        // the chances of the tables
    int drawTable(double random) const;                // from 0 to 1; tables are counted from 1
};

struct PeakTable : TableSkin {
    static constexpr const char* path = "data.templateData.peak.table_";
    using TableSkin::TableSkin;
};

// The definitions of the peak challenge.
namespace Config_peakChallenge {
constexpr int levels = 10;
const PeakLevel& getLevelData(int level); // from 1
const PeakBall& getBallData(const std::string& kind);
const PeakTable& getTableData(int table);
} // namespace Config_peakChallenge
