#pragma once

#include <string>

#include "toolkit/sprites/Animation.h"

// The sprite sheets that screens make their sprites from, kept by sheet and frame rate: the first request for
// the two decides on the grouping.
namespace aniCacher {
const Animation& getAni(const std::string& sheet, int frameRate = 24, Grouping grouping = Grouping::perFrame);
// With eight directions, of which the right ones mirror the left ones.
const Animation& getAniWithDirection(const std::string& sheet, int frameRate = 24);
void clear();
} // namespace aniCacher
