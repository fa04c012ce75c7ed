#pragma once

#include <functional>

#include "game/famous/Action_famousBox.h"
#include "game/ladder/Widget_ladderSlt.h"

// The four pages of the weekly settlement.
class Widget_ladderReward : public GameWidget {
public:
    Widget_ladderReward(RtAgent& owner, UIBase& father);

    void initLastLadderInfo(const LadderInfo& info); // with its box and its stars
    void initCurLadderInfo(const LadderInfo& info);
    void changeSurface(int page); // from 1
    void setRewardBtnState(bool enabled);
    void openThenClose(std::function<void()> done) { box_->getBox(std::move(done)); }

    Event<> evGet;

private:
    // Labels are formats, which are filled once.
    void fillLabel(const char* name, const std::vector<Record>& values);

    int page_ = 1;
    Own<Widget_ladderSlt> last_, current_;
    Own<Action_famousBox> box_;
};
