#pragma once

#include <array>
#include <functional>
#include <string>

#include "game/club/Action_winOrLose.h"
#include "game/ladder/Widget_ladderSlt.h"
#include "toolkit/core/async.h"

// One player on the ladder's result panel: won or lost, and their rung between the next higher and the next
// lower one. The rungs slide when the match has led to another.
class Widget_ladderResultInfo : public GameWidget {
public:
    Widget_ladderResultInfo(RtAgent& owner, UIBase& father);

    void setGroups(const LadderInfo& info);
    void winOrLose(const std::string& result, std::function<void()> done = {});
    void updateGroups(const LadderInfo& info); // plays the way to it, star by star

private:
    enum Place { above, middle, below };
    async::Task slide(Action_ladderSlt::Way way);
    // Stars won or lost on a rung; one without stars has nothing to play.
    void play(std::vector<async::Task>& tasks, int stars, Place place, bool won);

    LadderInfo shown_;
    std::array<Own<Widget_ladderSlt>, 3> slots_;
    Own<Action_winOrLose> emblem_;
};
