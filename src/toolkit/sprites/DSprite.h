#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "toolkit/sprites/Animation.h"

// A sprite that looks somewhere: of the variants of an action ("walk_left", "walk_up") it shows the one
// nearest to its facing, mirrored where the direction says so. It looks to the right at first.
class DSprite : public Sprite {
public:
    DSprite(const Animation& animation, std::string_view action, RtAgent& agent);

    bool changeAction(std::string_view action);
    bool playAction(std::string_view action, std::function<void()> finished = {});
    void setDirection(double x, double y); // what plays once ends first

private:
    std::string resolve(std::string_view action); // also sets the flips
    std::vector<Direction> directions_;
    SpriteSetPtr set_;
    std::string current_, shown_; // the action, and its variant
    double x_ = 1, y_ = 0;
    bool playing_ = false;
};
