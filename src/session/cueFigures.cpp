/*
 * Reads the stat curves of a cue and the bonuses of its parts out of their templates, and works
 * out a stat for a quality and level.
 */
#include "session/cueFigures.h"

#include <algorithm>

CueFigures::CueFigures(const Record& cue) {
    for (const Record& row : cue["cueData"]["property"].items()) {
        // Added even for an empty row, so that row n stays quality n. Stats that the row lacks
        // keep a curve of zeros.
        auto& curves = curves_.emplace_back();
        for (size_t i = 0; i < std::min(curves.size(), row.size()); ++i) {
            const Record& curve = row.items()[i];
            curves[i] = {curve[1].number(), curve[2].number(), curve[3].number()};
        }
    }
}

// Quality counts from 1, and outside the table the figure is 0. With a=0.5, b=2 and c=10, level 4
// gives 8+8+10=26.
double CueFigures::at(Stat stat, int quality, int lv) const {
    if (quality < 1 || quality > static_cast<int>(curves_.size())) return 0;
    const Curve& curve = curves_[size_t(quality - 1)][size_t(stat)];
    return curve.a * lv * lv + curve.b * lv + curve.c;
}

PartFigures partFigures(const Record& part) {
    PartFigures figures;
    for (const Record& entry : part["equipData"]["property"].items()) {
        // The position in statKeys is the Stat: "hCrit" stands at 5, as Stat::hCrit does. Unknown
        // keys are skipped.
        auto key = std::ranges::find(statKeys, entry[1].text());
        if (key != statKeys.end()) figures.emplace_back(Stat(key - statKeys.begin()), entry[2].number());
    }
    return figures;
}

double bonus(const PartFigures& part, Stat stat) {
    auto found = std::ranges::find(part, stat, &PartFigures::value_type::first);
    return found == part.end() ? 0 : found->second;
}
