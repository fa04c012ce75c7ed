#pragma once

#include <array>
#include <string>
#include <utility>
#include <vector>

#include "host/Record.h"

// What a cue does for its player. Templates name the stats by these keys and list them in this order.
enum class Stat { nScor, gScor, hScor, nCrit, gCrit, hCrit, sLine, sTime, sMiss, sFree };

inline constexpr std::array<const char*, 10> statKeys = {"nScor", "gScor", "hScor", "nCrit", "gCrit",
                                                         "hCrit", "sLine", "sTime", "sMiss", "sFree"};

// The figures of a cue come from its own template and those of its parts. Client and server add them alike.
class CueFigures {
public:
    explicit CueFigures(const Record& cue);
    double at(Stat stat, int quality, int lv) const;

private:
    struct Curve { // of a stat over the level
        double a = 0, b = 0, c = 0;
    };
    std::vector<std::array<Curve, statKeys.size()>> curves_; // by quality
};

// What a part adds, in the order to show.
using PartFigures = std::vector<std::pair<Stat, double>>;
PartFigures partFigures(const Record& part);
double bonus(const PartFigures& part, Stat stat);
