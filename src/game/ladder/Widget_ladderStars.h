#pragma once

#include <functional>
#include <vector>

#include "game/master/Action_starsFX.h"
#include "shell/GameWidget.h"

// The stars of a ladder level, in a row of 3, 4 or 5.
class Widget_ladderStars : public GameWidget {
public:
    Widget_ladderStars(RtAgent& owner, UIBase& father, int size);

    bool setStars(int count); // at once; true: that is more than the row holds
    // True: the step doesn't fit into this row, nothing happens, and the callback never comes.
    bool addOneStar(std::function<void()> done);
    bool loseOneStar(std::function<void()> done);

    int starNum() const { return starNum_; }

private:
    std::vector<Own<Action_starsFX>> stars_;
    int starNum_ = 0;
};
