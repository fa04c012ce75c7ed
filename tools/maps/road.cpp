/*
 * Describes levels as recipes, one Kind for each shot, and searches random layouts for those that
 * suit them. An index selects the recipe and also seeds the random numbers, so a level can be made
 * again on its own. Candidates are judged by letting the steady player try them: road levels must
 * come near the share wanted for their index, and the best of several is kept. The push levels
 * start from an ordinary level with one shot, and a second ball is then put in the cue ball's way.
 */
#include "road.h"

#include <algorithm>
#include <cmath>

namespace maps {

namespace {

// Negative is topspin: follow uses it to run ahead, draw the opposite to come back.
const std::vector<double> top{-0.6}, back{0.6};

// Pairs are the lowest and highest value allowed. Fields that a kind leaves out keep the defaults
// of Kind.
const Kind nearAndStraight{.cut = {0, 4}, // whoever has never played before pots it in one of two tries
                           .far = {80, 100},
                           .toPocket = {60, 80},
                           .pocket = Kind::corner,
                           .power = {22, 34},
                           .run = {0, 160},
                           .toTheRight = true};
const Kind straight{
    .cut = {0, 4}, .far = {150, 300}, .toPocket = {70, 260}, .pocket = Kind::corner, .run = {0, 160}};
const Kind straightMiddle{
    .cut = {0, 4}, .far = {140, 260}, .toPocket = {90, 230}, .pocket = Kind::middle, .run = {0, 130}};
const Kind soft{.cut = {3, 25},
                .far = {120, 260},
                .toPocket = {70, 150},
                .pocket = Kind::corner,
                .power = {8, 16},
                .rails = {0, 0},
                .run = {20, 160}};
// With a run of at most 26 and no rails, the cue ball has to stay about where it hits.
const Kind stop{.cut = {0, 3}, .far = {110, 260}, .power = {25, 50}, .rails = {0, 0}, .run = {0, 26}};
const Kind half{.cut = {18, 34}, .far = {150, 330}, .pocket = Kind::corner};
// Wide limits, as this one fills up levels after a more special shot and has to fit many
// positions.
const Kind next{.cut = {3, 38}, .run = {0, 380}};
const Kind cut{.cut = {34, 48}, .far = {150, 330}, .pocket = Kind::corner};
const Kind thin{
    .cut = {50, 66}, .far = {140, 320}, .toPocket = {80, 260}, .pocket = Kind::corner, .power = {14, 36}};
// Without rails the cue ball's run has to come from the stroke itself, not from a cushion; the
// same holds for draw.
const Kind follow{
    .cut = {3, 18}, .far = {140, 300}, .spins = top, .rails = {0, 0}, .run = {65, 260}, .ahead = 1};
const Kind draw{.cut = {0, 12},
                .far = {130, 270},
                .pocket = Kind::corner,
                .power = {20, 45},
                .spins = back,
                .rails = {0, 0},
                .run = {80, 260},
                .ahead = -1};
const Kind middle{.cut = {8, 35}, .far = {150, 330}, .toPocket = {80, 240}, .pocket = Kind::middle};
const Kind distant{.cut = {0, 20}, .far = {310, 560}, .toPocket = {60, 260}, .pocket = Kind::corner};
const Kind atRail{
    .cut = {8, 40}, .far = {150, 330}, .toPocket = {100, 330}, .pocket = Kind::corner, .atRail = true};
// Equal limits ask for exactly one cushion, and for exactly two in twoRails.
const Kind oneRail{.cut = {12, 45}, .power = {18, 45}, .rails = {1, 1}, .run = {120, 420}};
const Kind twoRails{.cut = {15, 50}, .power = {22, 60}, .rails = {2, 2}, .run = {100, 600}};
const Kind bank{.cut = {0, 40},
                .far = {90, 200},
                .toPocket = {60, 300},
                .power = {20, 45},
                .margin = 0.6,
                .way = Kind::bank};
const Kind pass{.cut = {0, 14},
                .far = {90, 180},
                .toPocket = {50, 120},
                .power = {18, 40},
                .margin = 0.6,
                .way = Kind::combination};
// Used right after pass in the recipes. Its wide limits accept nearly whatever position that shot
// leaves.
const Kind left{
    .cut = {0, 55}, .far = {100, 600}, .toPocket = {60, 500}, .rails = {0, 2}, .way = Kind::leftBall};
const Kind twoAtOnce{.cut = {10, 50},
                     .far = {90, 220},
                     .power = {18, 50},
                     .rails = {0, 1},
                     .run = {30, 500},
                     .margin = 0.6,
                     .way = Kind::twoBalls};

// Works on a copy, so the plain kind can still be used in other levels.
Kind taught(Kind kind, int area) {
    kind.teachArea = area;
    return kind;
}

// Each level brings one new thing.
const std::vector<std::vector<Recipe>> cities{
    {
        {"直线球", {nearAndStraight}},
        {"正对中袋", {straightMiddle}},
        {"轻轻一推", {soft}},
        {"停在原地", {taught(stop, 3)}},
        {"半颗球", {half}},
        {"高杆球", {taught(follow, 1)}},
        {"低杆球", {taught(draw, 2)}},
        {"斜进中袋", {middle}},
        {"贴库球", {atRail}},
        {"一库走位", {oneRail}},
        {"薄球", {thin}},
        {"长台球", {distant}},
        {"两球连打", {straight, next}},
        {"定杆再打", {stop, next}},
        {"高杆接球", {follow, next}},
        {"低杆接球", {draw, next}},
        {"先推后打", {soft, next}},
        {"撞库到位", {oneRail, next}},
        {"准度", {half, cut}},
        {"走位", {oneRail, oneRail}},
        {"杆法", {stop, draw}},
    },
    {
        {"左右开弓", {half, half}},
        {"中袋两连", {middle, middle}},
        {"贴库接球", {atRail, next}},
        {"薄球走位", {thin, next}},
        {"一杆两球", {twoAtOnce}},
        {"两库走位", {twoRails, next}},
        {"翻袋", {bank}},
        {"三球连打", {straight, next, next}},
        {"传球", {pass, left}},
        {"一停一跟", {stop, follow, next}},
        {"低杆两连", {draw, draw, next}},
        {"中袋三连", {middle, middle, middle}},
        {"远近结合", {distant, next, next}},
        {"两颗贴库球", {atRail, next, atRail}},
        {"翻袋开路", {bank, next}},
        {"先难后易", {thin, next, next}},
        {"一箭双雕", {twoAtOnce, next}},
        {"绕台到位", {twoRails, next, next}},
        {"准度", {cut, next, cut}},
        {"走位", {oneRail, oneRail, next}},
        {"杆法", {follow, draw, next}},
    },
    {
        {"一气呵成", {half, next, next}},           {"中底交替", {middle, half, middle}},
        {"先易后难", {straight, next, thin}},       {"一库三连", {oneRail, oneRail, oneRail}},
        {"翻袋收尾", {half, next, bank}},           {"传球清台", {pass, left, next}},
        {"双球开局", {twoAtOnce, next, next}},      {"高低结合", {follow, draw, next}},
        {"四球连打", {half, next, next, next}},     {"定杆开局", {stop, next, next, next}},
        {"低杆清台", {draw, next, next, next}},     {"高杆清台", {follow, next, next, next}},
        {"贴库清台", {atRail, next, atRail, next}}, {"中袋开局", {middle, next, middle, next}},
        {"长台清台", {distant, next, next, next}},  {"两库清台", {twoRails, next, next, next}},
        {"薄球清台", {thin, next, next, next}},     {"翻袋清台", {bank, next, next, next}},
        {"准度", {cut, next, cut, next}},           {"走位", {oneRail, next, oneRail, next}},
        {"全套杆法", {follow, draw, next, next}},
    },
};

// One for each city, in the same order; a further city needs an entry here too.
constexpr double radii[] = {85, 68, 51};

// Keeps the kind's cut and spin but asks for more power and a longer run. One rail is allowed even
// where the kind had none, as with follow, while oneRail still needs its one.
Kind hard(Kind kind) { // the cue ball has to move another one on
    kind.power = {24, 55};
    kind.run = {200, 700};
    kind.rails.high = std::max(kind.rails.low, 1.0);
    return kind;
}

// Must have kBallCount entries, as makeKBallLevel uses its index here unchecked.
const std::vector<Recipe> kBalls{
    {"推开2号球", {hard(half)}}, {"高杆再推", {hard(follow)}}, {"借角推球", {hard(oneRail)}}};

} // namespace

// Each city must have exactly 21 levels, because an index is split into city and level by dividing
// by 21.
int levelCount() {
    return 21 * int(cities.size());
}

// Falls in a straight line: 0.97 at index 0, 0.55 at 31 and 0.13 at 62.
double wantedShare(int index) {
    constexpr double first = 0.97, last = 0.13;
    return first + (last - first) * index / (levelCount() - 1);
}

// What each of so many shots has to allow, for all of them to succeed that often.
double marginFor(double share, int shots) {
    // The shots are taken as independent, so each needs the root of the share: 0.81 over two shots
    // means 0.9 each. The erf term is the chance that a normal aiming error stays within the
    // margin on either side. For 0.9 and an aim of 0.5 degrees the loop ends at 0.83. Errors of
    // power are left out here; the simulation in makeRoadLevel covers them.
    const double each = std::pow(share, 1.0 / shots);
    double margin = 0;
    while (std::erf(margin / steady.aim / std::sqrt(2)) < each) margin += 0.01;
    return margin;
}

Measured makeRoadLevel(int index, int wishes) {
    constexpr int fewTries = 50, allTries = 800;
    constexpr double nearly = 0.1, close = 0.03;
    const size_t city = size_t(index) / 21;
    const Recipe& recipe = cities[city][size_t(index) % 21];
    const double margin = 0.85 * marginFor(wantedShare(index), int(recipe.shots.size()));
    Random random(unsigned(index) + 1);
    Measured best;
    double bestFault = 1e9;
    int good = 0;
    // Ends early once enough levels are close to the wanted share. With six wishes it gives up
    // after 1800 attempts.
    for (int tries = 0; good < wishes && tries < 300 * wishes; ++tries) {
        std::optional<Level> level = makeLevel(recipe, radii[city], margin, random);
        if (!level) continue;
        // Fifty tries are a cheap first sieve; only what passes is worth the 800 that follow.
        if (std::abs(sharesOf(*level, steady, fewTries, random).passes - wantedShare(index)) > nearly)
            continue;
        const Shares shares = sharesOf(*level, steady, allTries, random);
        const double off = std::abs(shares.passes - wantedShare(index));
        if (off > nearly) continue;
        // Only levels within 0.03 count towards the wishes, but one that is off by up to 0.1 can
        // still become the best, so that a difficult recipe is not left without a level.
        good += off < close;
        // Where a medal is in reach, a player also sees why the cue ball stops where it does.
        const double fault =
            level->fault - std::log(shares.medals + 0.001) / 2 + 40 * std::max(0.0, off - close / 2);
        // Lower is better. A medal share of 0.25 adds about 0.7 and a share of 0 about 3.5, the
        // 0.001 keeping the logarithm finite. Being off by 0.04 adds 40 * 0.025 = 1.
        if (fault < bestFault) bestFault = fault, best = {*level, shares.passes};
    }
    if (best.level.steps.empty()) return best;
    setTolerances(best.level, random);
    return best;
}

Level makeKBallLevel(int index) {
    constexpr double radius = 68, easiest = 0.85, hardest = 0.6;
    Random random(unsigned(index) + 1);
    while (true) {
        std::optional<Level> level = makeLevel(kBalls[size_t(index)], radius, 0.4, random);
        if (!level) continue;
        Step& step = level->steps.front();
        Ways ways;
        Physics table = tableOf(level->places);
        play(table, step.shot, &ways);
        // The sample nearest to the ghost marks the hit on the first ball. The search for a place
        // starts one sample later, so there is also an earlier one to take the speed from.
        const auto contact =
            std::ranges::min_element(ways[0], {}, [&](Vec at) { return length(at - step.ghost); });
        const int first = int(contact - ways[0].begin()) + 1, last = int(ways[0].size()) - 1;
        if (first > last) continue;
        const size_t moment = size_t(random.whole(first, last));
        const Vec at = ways[0][moment], speed = at - ways[0][moment - 1];
        // The speed is in pixels per sample, so 2 means 120 pixels a second. Slower, the cue ball
        // would hardly move the second ball.
        if (length(at - step.ghost) < 100 || length(speed) < 2) continue;
        // One ball's width ahead in the direction of travel: at that moment the two just touch,
        // and the hit is full.
        const Vec place = at + pool::direction(speed) * ballSize;
        step.halo = {std::round(place.x), std::round(place.y)};
        if (std::abs(step.halo.x) > TABLESIZE - radius || std::abs(step.halo.y) > TABLESIZE / 2 - radius)
            continue;
        // Has to come before ball 2 is added, which would otherwise be found inside its own halo.
        const bool isAlone = std::ranges::all_of(level->places, [&](const auto& other) {
            return length(other.second - step.halo) > radius + ballSize;
        });
        if (!isAlone) continue;
        level->places[2] = step.halo;
        table = tableOf(level->places);
        const Played played = play(table, step.shot);
        // The second ball must not change what falls, and the cue ball has to touch both balls
        // without these touching each other.
        if (played.pots != step.pots || played.touches != decltype(played.touches){{0, 1}, {0, 2}}) continue;
        // Here the table still holds the end of the shot: ball 2 must have come to rest at least
        // 81.6 pixels from its place, clear of the halo. The check after it needs a fresh table.
        if (length(placeOf(table, 2) - step.halo) < 1.2 * radius) continue;
        if (!isSafe(step.pots, tableOf(level->places), step.shot)) continue;
        const double share = sharesOf(*level, steady, 200, random).passes;
        if (share < hardest || share > easiest) continue;
        setTolerances(*level, random);
        return *level;
    }
}

} // namespace maps
