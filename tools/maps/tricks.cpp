/*
 * Invents shots that pot every ball on the table with one stroke. makeTrick starts with a cue ball
 * and a random shot, and grow puts balls where something already moving would knock them into a
 * pocket. The finished layout is then measured, which also moves the shot to the middle of what
 * works, and is thrown away if its window is not near the one asked for. Tests of changed shots
 * start from a fresh table, so they do not influence each other.
 */
#include "tricks.h"

#include <algorithm>
#include <cmath>

namespace maps {

namespace {

constexpr double ballRadius = ballSize / 2;

Vec anywhere(Random& random, double fromRail) {
    const double x = TABLESIZE - fromRail, y = TABLESIZE / 2 - fromRail;
    return {std::round(random.from(-x, x)), std::round(random.from(-y, y))};
}

// A fallen cue ball is among the pots as ball 0, so the number alone would not do.
bool allFall(const Played& played, size_t balls) {
    return played.pots.size() == balls && !played.pots.contains(0);
}

constexpr int mostRails = 5; // more look like luck

int railsTouched(const Played& played) {
    int count = 0;
    for (const auto& [ball, cushions] : played.cushions)
        count += int(std::ranges::count_if(cushions, [](int cushion) { return cushion < rails; }));
    return count;
}

bool works(const Trick& trick, const Shot& shot) {
    Physics table = tableOf(trick.places);
    return allFall(play(table, shot), trick.places.size() - 1);
}

// Each further ball narrows the window: what is too narrow now need not be continued.
bool worksAround(const Trick& trick, double window) {
    // For a window of 1 degree it tries 0, 0.35 and -0.35. Three shots are enough while balls are
    // being added; measure finds the real width later.
    return std::ranges::all_of(std::array{0.0, 0.35 * window, -0.35 * window},
                               [&](double turn) { return works(trick, turned(trick.step.shot, turn)); });
}

// A new ball where one that moves would send it into a pocket.
std::optional<Vec> besideTheWay(const Places& places, const Ways& ways, Random& random) {
    constexpr double nearPocket = 220, slowest = 0.8;
    // Balls are numbered from 0 without gaps, so a random number below the count is a ball with a
    // way.
    const std::vector<Vec>& way = ways.at(random.whole(0, int(places.size()) - 1));
    if (way.size() < 20) return {};
    const size_t moment = size_t(random.whole(1, int(way.size()) - 1));
    const Vec at = way[moment], speed = at - way[moment - 1];
    const Hole& hole = T_HOLE[size_t(random.whole(0, int(T_HOLE.size()) - 1))];
    const Vec ahead = Vec{hole.x, hole.y} * 0.96 - at;
    if (length(speed) < slowest || length(ahead) > nearPocket) return {};
    // A cosine of 0.35 is about 70 degrees: the ball must already be moving roughly towards the
    // pocket, or the hit would be too thin.
    if (dot(pool::direction(ahead), pool::direction(speed)) < 0.35) return {};
    // The two balls touch at this moment with their centres in line with the pocket, so the new
    // one is pushed that way.
    const Vec place = at + pool::direction(ahead) * ballSize;
    constexpr double fromRail = ballRadius + 3;
    if (std::abs(place.x) > TABLESIZE - fromRail || std::abs(place.y) > TABLESIZE / 2 - fromRail) return {};
    for (auto [ball, other] : places)
        if (length(other - place) < (ball == 0 ? 1.9 : 1.3) * ballSize) return {};
    return Vec{std::round(place.x), std::round(place.y)};
}

// Adds balls one by one, each so that all fall.
bool grow(Trick& trick, int balls, double window, Random& random) {
    // The cue ball is ball 0, so the number of places is also the number of the next ball.
    const int next = int(trick.places.size());
    if (next > balls) return true;
    Ways ways;
    Physics table = tableOf(trick.places);
    const Played played = play(table, trick.step.shot, &ways);
    if (railsTouched(played) > mostRails) return false;
    for (int tries = 0; tries < 150; ++tries) {
        const std::optional<Vec> place = besideTheWay(trick.places, ways, random);
        if (!place) continue;
        trick.places[next] = *place;
        // If a later ball finds no place, the whole trick is given up rather than this ball moved;
        // makeTrick then starts afresh.
        if (worksAround(trick, window)) return grow(trick, balls, window, random);
        trick.places.erase(next);
    }
    return false;
}

// Stops at the first failure, so it counts only an unbroken run of working steps from the shot
// given.
template <class Changed>
int countWorking(const Trick& trick, int most, Changed&& changed) {
    int count = 0;
    while (count < most && works(trick, changed(count + 1))) ++count;
    return count;
}

void measure(Trick& trick) {
    constexpr double turn = 0.05;
    const Shot shot = trick.step.shot;
    const int left = countWorking(trick, 60, [&](int n) { return turned(shot, turn * n); });
    const int right = countWorking(trick, 60, [&](int n) { return turned(shot, -turn * n); });
    // With 10 steps on the left and 4 on the right, the shot turns by 0.05 * 6 / 2 = 0.15 degrees,
    // and the window is 0.7. Power is measured after this, from the corrected aim.
    trick.step.shot = turned(shot, turn * (left - right) / 2);
    trick.window = turn * (left + right);
    const Shot aimed = trick.step.shot;
    const int more = countWorking(trick, 20, [&](int n) { return stronger(aimed, n); });
    const int less = countWorking(trick, 20, [&](int n) { return stronger(aimed, -n); });
    trick.powers = more + less;
    trick.step.shot = stronger(aimed, (more - less) / 2);
}

double shareOf(const Trick& trick) {
    constexpr int tries = 1000;
    // The same seed for every trick, so that their shares can be compared.
    Random random(1);
    int count = 0;
    for (int i = 0; i < tries; ++i) count += works(trick, erring(trick.step.shot, steady, random));
    return double(count) / tries;
}

} // namespace

bool Trick::looksLike(const Trick& other) const {
    constexpr double near = 100;
    // The table looks alike when mirrored: a ball at (200, 50) matches one at (-190, 60). The cue
    // ball is compared only with the other cue ball, while the numbers of the rest do not matter.
    for (const Vec mirror : {Vec{1, 1}, Vec{-1, 1}, Vec{1, -1}, Vec{-1, -1}}) {
        const bool isSame = std::ranges::all_of(places, [&](const auto& place) {
            const Vec mirrored{place.second.x * mirror.x, place.second.y * mirror.y};
            return std::ranges::any_of(other.places, [&](const auto& there) {
                return (place.first == 0) == (there.first == 0) && length(mirrored - there.second) < near;
            });
        });
        if (isSame) return true;
    }
    return false;
}

Trick makeTrick(int balls, bool hasSpin, double window, Random& random) {
    constexpr int fewestPowers = 3;
    const std::vector<double> spins = hasSpin ? std::vector{-0.6, 0.6} : std::vector{0.0};
    for (int tries = 0;; ++tries) {
        Trick trick;
        trick.places[0] = anywhere(random, 40);
        const double angle = random.from(-180, 180) / degrees(1);
        trick.step.shot =
            shotAlong({std::cos(angle), std::sin(angle)}, random.whole(30, 85), random.of(spins));
        if (!grow(trick, balls, window, random)) continue;
        // Starts at a fifth of the window, so 0.5 accepts 0.4 to 0.6, and grows by 0.1 with every
        // 100000 tries.
        const double tolerance = 0.2 + tries / 1e6; // some windows are rare
        measure(trick);
        if (trick.powers < fewestPowers || std::abs(trick.window - window) > tolerance * window) continue;
        Physics table = tableOf(trick.places);
        const Played played = play(table, trick.step.shot);
        // measure has moved the shot since it was last tested, so it is played once more, and the
        // pots are taken from this final version.
        if (!allFall(played, size_t(balls))) continue;
        trick.step.pots = played.pots;
        trick.share = shareOf(trick);
        return trick;
    }
}

} // namespace maps
