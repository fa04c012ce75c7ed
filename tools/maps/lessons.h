#pragma once

#include <string>

#include "Level.h"

// The coach's four shots, which newcomers copy.
namespace maps {

struct Lesson {
    std::string id;
    Places places;
    std::vector<int> balls; // to pot; none: whatever a break brings
    Shot shot;
};

const std::vector<Lesson>& lessons();

// The lesson's own shot while it works; else one near it, which most imperfect copies repeat.
Step makeLessonShot(const Lesson& lesson, Random& random);

} // namespace maps
