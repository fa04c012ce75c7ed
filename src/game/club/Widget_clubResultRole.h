#pragma once

#include <string>

#include "game/club/Action_winOrLose.h"
#include "shell/GameWidget.h"

// One player on the result panel: who, won or lost, the chips of this match, and whether they want another.
class Widget_clubResultRole : public GameWidget {
public:
    Widget_clubResultRole(RtAgent& owner, UIBase& father) : GameWidget(owner, "unit_resultClubRole", father) {
        setChips(0);
    }

    void initInfo(const std::string& head, const std::string& nickname, bool vip);
    void winOrLose(const std::string& result);
    double getChips() const { return chips_; }
    void setChips(double chips);       // shown as a whole number
    void showReplayTips(bool another); // false: this player has left
    void hideReplayTips() { talk_.reset(); }

private:
    double chips_ = 0;
    std::shared_ptr<Picture> head_;
    Own<Action_winOrLose> emblem_;
    Own<GameWidget> talk_;
};
