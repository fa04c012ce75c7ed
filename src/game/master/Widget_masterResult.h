#pragma once

#include "game/master/Widget_starsBig.h"

// What the points of a level were for.
struct ScoreSheet {
    double cushion = 0, inBag = 0, ring = 0;
    double total() const { return cushion + inBag + ring; }
};

// The same on the result, counted up, with the stars that they have brought.
class Widget_masterResult : public GameWidget {
public:
    Widget_masterResult(RtAgent& owner, UIBase& father, const ScoreSheet& sheet, int stars);
    static constexpr double countTime = 2;

private:
    Own<Widget_starsBig> stars_;
};
