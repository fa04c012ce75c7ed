#pragma once

#include <memory>

#include "game/ladder/Action_ladderMatchFX.h"
#include "game/ladder/Logic_ladderBall.h"
#include "game/ladder/Widget_ladderStars.h"

// One of the two players who are being matched on the ladder.
class Widget_ladderMatching : public GameWidget {
public:
    Widget_ladderMatching(RtAgent& owner, UIBase& father);

    void setSurface(const LadderInfo& info);
    void setDefaultSurface(); // of an opponent who isn't known yet
    void matchStart();
    void matchOver();
    void matchSuc(const LadderInfo& info);

private:
    void draw(const LadderInfo& info);

    std::shared_ptr<Picture> iconBg_, icon_;
    Own<Widget_ladderStars> stars_;
    Own<Logic_ladderBall> ball_;
    Own<Action_ladderMatchFX> burst_;
};
