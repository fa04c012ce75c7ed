#pragma once

#include <array>
#include <functional>

#include "game/master/Action_starsFX.h"
#include "shell/GameWidget.h"

// The three stars of a result.
class Widget_starsBig : public GameWidget {
public:
    Widget_starsBig(RtAgent& owner, UIBase& father);

    void setStars(int won);                                         // at once
    void addStarsDynamic(int won, std::function<void()> done = {}); // one after the other

private:
    void add(size_t star, size_t won, std::function<void()> done);
    std::array<Own<Action_starsFX>, 3> starGroups_;
};
