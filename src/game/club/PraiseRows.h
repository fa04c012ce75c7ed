#pragma once

#include <array>
#include <functional>
#include <string>

#include "host/RtAgent.h"
#include "toolkit/gameui/gameui.h"

// The middle of a result panel: how often both players were praised, level by level, and the chips that this
// gives them.
class PraiseRows {
public:
    using Done = std::function<void()>;
    using Pair = std::array<double, 2>;                   // of the player, of the opponent
    using PraiseNums = std::array<std::array<int, 4>, 2>; // by praise level

    // Over the controls of a panel, whose name stands in theirs: "resultClub".
    PraiseRows(RtAgent& agent, const gameui::Symbols& symbols, std::string panel);
    void update(const PraiseNums& nums, const Pair& chips, Done done);

private:
    std::string name(const char* kind, size_t side, int level) const;
    void showIcon(int level, Done done);
    void draw(const PraiseNums& nums, double progress);

    RtAgent& agent_;
    const gameui::Symbols symbols_;
    const std::string panel_;
};
