/*
 * Simulates the coach's fixed shots and, where one no longer works, looks for a similar one that
 * does. potsOf is the test throughout: an empty result means failure. makeLessonShot varies a
 * failing shot at random and prefers the variant whose own imperfect copies succeed most often.
 */
#include "lessons.h"

#include <algorithm>

namespace maps {

namespace {

constexpr int fewestOfBreak = 4;

// Row 2, for example, takes 3, 8 and 10 from the order and puts them at y -25.94, 0 and 25.94, so
// that the rows stay centred.
Places breakPlaces() {
    constexpr int order[] = {1, 9, 2, 3, 8, 10, 11, 4, 12, 5, 6, 13, 7, 14, 15};
    constexpr double rows = 22.46, neighbours = 25.94;
    Places places{{0, {-216, 121}}};
    const int* ball = order;
    for (int row = 0; row < 5; ++row)
        for (int i = 0; i <= row; ++i) places[*ball++] = {216 + row * rows, (i - row / 2.0) * neighbours};
    return places;
}

// What of it falls that the lesson wants; nothing when the shot fails.
std::map<int, int> potsOf(const Lesson& lesson, const Shot& shot) {
    Physics table = tableOf(lesson.places);
    std::map<int, int> pots = play(table, shot).pots;
    const bool isBreak = lesson.balls.empty();
    const bool isEnough =
        isBreak ? int(pots.size()) >= fewestOfBreak
                : std::ranges::all_of(lesson.balls, [&](int ball) { return pots.contains(ball); });
    if (!isEnough || pots.contains(0)) return {};
    // Other balls may fall too without spoiling the shot, but they are not reported as targets.
    if (!isBreak)
        std::erase_if(pots, [&](auto& pot) { return std::ranges::count(lesson.balls, pot.first) == 0; });
    return pots;
}

Shot copied(const Shot& shot, double degrees, int powers, Random& random) {
    Shot copy = turned(shot, random.from(-degrees, degrees));
    copy.force = std::clamp(shot.force + random.whole(-powers, powers) * forceOf(1), 1, T_PHYSICS::HIT_MAX);
    return copy;
}

int countCopies(const Lesson& lesson, const Shot& shot, Random& random) {
    constexpr int tries = 200;
    int count = 0;
    for (int i = 0; i < tries; ++i) count += !potsOf(lesson, copied(shot, 1, 8, random)).empty();
    return count;
}

} // namespace

const std::vector<Lesson>& lessons() {
    static const std::vector<Lesson> all{
        {"11503021", {{0, {-257, -41}}, {1, {-350, -140}}}, {1}, {21184, -44114, -48466, 0, 0}},
        {"11503014",
         {{0, {17, -17}}, {1, {-15, -127}}, {2, {-405, -189}}},
         {1, 2},
         {41308, -24008, -60980, 0, -45875}},
        {"11503035",
         {{0, {-235, 74}}, {1, {-330, 141}}, {2, {-405, -189}}},
         {1},
         {26480, -53531, 37807, 0, 32768}},
        {"11503049", breakPlaces(), {}, {T_PHYSICS::HIT_MAX, 63016, -18000, 0, 0}},
    };
    return all;
}

Step makeLessonShot(const Lesson& lesson, Random& random) {
    Step step;
    step.shot = lesson.shot;
    step.pots = potsOf(lesson, step.shot);
    const bool isBreak = lesson.balls.empty();
    int best = 0;
    // A lesson shot that works skips the loop, as best is still 0. Otherwise the search goes on
    // until a variant has a copy that works, and then keeps improving on the best one until 300
    // tries in all.
    for (int tries = 0; step.pots.empty() || (best > 0 && tries < 300); ++tries) {
        const Shot shot = copied(best > 0 ? step.shot : lesson.shot, 5, isBreak ? 0 : 15, random);
        const std::map<int, int> pots = potsOf(lesson, shot);
        if (pots.empty()) continue;
        const int copies = isBreak ? 1 : countCopies(lesson, shot, random);
        if (copies > best) best = copies, step.shot = shot, step.pots = pots;
        if (isBreak) break; // the player's aim is the coach's
    }
    return step;
}

} // namespace maps
