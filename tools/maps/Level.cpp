/*
 * Builds levels by proposing shots and simulating them, and measures how hard they are. makeLevel
 * lets a Maker add step after step: geometry gives an idea, play tries it, and a shot that meets
 * the demands is kept, with the table it leaves as the start of the next step. The whole level is
 * then replayed with all its balls lying from the start. sharesOf lets an erring player try such a
 * level, and setTolerances fills in the ranges that makeLevel leaves at zero.
 */
#include "Level.h"

#include <algorithm>
#include <cmath>

namespace maps {

namespace {

constexpr double grid = 27; // balls stand on sixteenths of the table: that looks placed, not thrown
constexpr double besideRail = 202;
constexpr double ballRadius = ballSize / 2;
constexpr double innerRing = 45.0 / 85; // of the halo
constexpr double leastMargin = 0.3;     // that the light for the aim accepts

// Where a ball has to arrive to drop.
Vec mouthOf(int pocket) {
    const Hole& hole = T_HOLE[size_t(pocket)];
    // A hole with x 0 is a middle pocket. targetsOf tells these by the numbers 0 and 1 instead, so
    // they have to come first in T_HOLE.
    if (hole.x == 0) return {0, hole.y < 0 ? -222.0 : 222.0};
    return {std::copysign(415.5, hole.x), std::copysign(201, hole.y)};
}

double angleBetween(Vec a, Vec b) {
    return degrees(std::abs(std::atan2(cross(a, b), dot(a, b))));
}

Vec rounded(Vec place) {
    return {std::round(place.x), std::round(place.y)};
}

Vec leftTurned(Vec way, double angle) {
    const double radians = angle / degrees(1);
    return {way.x * std::cos(radians) - way.y * std::sin(radians),
            way.x * std::sin(radians) + way.y * std::cos(radians)};
}

bool isWellInside(Vec place, double distance) {
    return std::abs(place.x) <= TABLESIZE - distance && std::abs(place.y) <= TABLESIZE / 2 - distance;
}

double distanceToRail(Vec place) {
    return std::min(TABLESIZE - std::abs(place.x), TABLESIZE / 2 - std::abs(place.y));
}

struct Target {
    Vec ball;
    int pocket;
};

std::vector<Target> targetsOf(const Kind& kind) {
    std::vector<Target> targets;
    auto consider = [&](Vec ball) {
        for (int pocket = 0; pocket < int(T_HOLE.size()); ++pocket) {
            if (kind.pocket != Kind::anyPocket && (kind.pocket == Kind::middle) != (pocket < 2)) continue;
            const Vec way = mouthOf(pocket) - ball;
            if (!kind.toPocket.contains(length(way))) continue;
            // A middle pocket takes no ball that comes along the rail.
            if (pocket < 2 && std::abs(way.y) < 1.2 * std::abs(way.x)) continue;
            targets.push_back({ball, pocket});
        }
    };
    if (kind.atRail) {
        for (double x = -11 * grid; x <= 11 * grid; x += grid)
            for (double y : {-besideRail, besideRail}) consider({x, y});
    } else {
        for (double x = -13 * grid; x <= 13 * grid; x += grid)
            for (double y = -6 * grid; y <= 6 * grid; y += grid) consider({x, y});
    }
    return targets;
}

// The table comes by value, since play moves its balls. The pots have to match exactly: one ball
// more, the cue ball included, fails just as one less does.
bool passes(const std::map<int, int>& pots, Physics table, const Shot& shot) {
    return play(table, shot).pots == pots;
}

// Turns the aim to the middle of what passes, also a little harder and softer; the margin is half of that.
double centre(const std::map<int, int>& pots, const Physics& table, Shot& shot) {
    constexpr double step = 0.1, most = 4;
    double side[2];
    auto passesWith = [&](double turn) {
        return std::ranges::all_of(std::array{-leastPowers, leastPowers, 0}, [&](int powers) {
            return passes(pots, table, turned(stronger(shot, powers), turn));
        });
    };
    // The first failing turn ends a side, even if a wider one would pass again. A side without a
    // passing turn counts as 0, and the search gives up near 4 degrees.
    for (int way : {0, 1}) {
        double turn = step;
        while (turn < most && passesWith(way == 0 ? turn : -turn)) turn += step;
        side[way] = turn - step;
    }
    // With 1.2 degrees to the left and 0.4 to the right, the shot turns left by 0.4, and 0.8
    // remains on either side.
    shot = turned(shot, (side[0] - side[1]) / 2);
    return (side[0] + side[1]) / 2;
}

int countRails(const Played& played, int ball) {
    const auto touched = played.cushions.find(ball);
    if (touched == played.cushions.end()) return 0;
    return int(std::ranges::count_if(touched->second, [](int cushion) { return cushion < rails; }));
}

// Good for one level, as make moves it out at the end. While steps are sought, only take changes
// level_ and table_, after its last check, so a failed try leaves both as they were. The recipe is
// held by reference and has to outlive the Maker.
class Maker {
public:
    Maker(const Recipe& recipe, double radius, double margin, Random& random)
        : recipe_(recipe), margin_(margin), random_(random) {
        level_.name = recipe.name;
        level_.radius = radius;
    }

    std::optional<Level> make() {
        for (size_t i = 0; i < recipe_.shots.size(); ++i) {
            bool found = false;
            for (int tries = 0; !found && tries < 12; ++tries) found = addStep(recipe_.shots[i]);
            if (!found) return {};
        }
        if (!replays()) return {};
        return std::move(level_);
    }

private:
    bool isFirst() const { return level_.steps.empty(); }

    // Measures against the places where balls began, so a ball that is potted by now still blocks
    // its place: in the finished level they all lie there from the start.
    bool isFree(Vec place) const {
        return std::ranges::none_of(
            level_.places, [&](const auto& other) { return length(other.second - place) < 3 * ballSize; });
    }

    // The balls of the step and the way in which the cue ball has to leave; a new table with them.
    struct Idea {
        Places balls;
        std::map<int, int> pots;
        int first = 0; // that the cue ball meets
        Vec cueBall, aim;
    };

    std::optional<Idea> ideaOf(const Kind& kind, const std::vector<Target>& targets) {
        // The cue ball is 0 and not yet in places at the first step: a count of 0 gives ball 1
        // there, and after a step with one ball the count of 2 gives ball 2.
        const int next = int(level_.places.size()) + int(isFirst());
        Range far = kind.far;
        // From anywhere in a halo, the next ball has to lie in much the same direction.
        if (!isFirst() && kind.way != Kind::leftBall)
            far = {std::max(far.low, 2.7 * level_.radius), std::max(far.high, 400.0)};
        Idea idea;
        Target target;
        // This ball lies where the combination left it, so just the pocket is drawn, and the
        // kind's pocket and toPocket have no say. An earlier combination must have set left_, as 0
        // is the cue ball.
        if (kind.way == Kind::leftBall) {
            target = {placeOf(table_, left_), random_.whole(0, int(T_HOLE.size()) - 1)};
            idea.pots[idea.first = left_] = target.pocket;
        } else {
            target = random_.of(targets);
            if (!isFree(target.ball)) return {};
            idea.balls[next] = target.ball;
            idea.pots[idea.first = next] = target.pocket;
        }

        Vec way = pool::direction(mouthOf(target.pocket) - target.ball);
        // The ghost is where the centre of the cue ball stands at the contact: one ball's width
        // from the target, on the side away from the pocket.
        Vec ghost = target.ball - way * ballSize;
        if (kind.way == Kind::bank) {
            way = pool::direction(overRail(target.ball, mouthOf(target.pocket)));
            ghost = target.ball - way * ballSize;
        }
        // Now the cue ball meets next + 1, which in turn pots next. The way is taken anew because
        // rounding has moved that ball, and the ghost shifts back to the ball that the cue ball
        // hits.
        if (kind.way == Kind::combination) {
            const Vec between = leftTurned(way, random_.from(-12, 12));
            const Vec first = rounded(ghost - between * random_.from(45, 100));
            if (!isFree(first) || !isWellInside(first, 2 * ballSize)) return {};
            idea.balls[idea.first = left_ = next + 1] = first;
            way = pool::direction(ghost - first);
            ghost = first - way * ballSize;
        }

        // In the first step the cue ball is placed to suit the cut. Later it lies where the last
        // shot left it, and cut and distance can only be checked.
        if (isFirst()) {
            const double side = random_.whole(0, 1) ? 1 : -1;
            const Vec from = leftTurned(way, side * random_.from(kind.cut.low, kind.cut.high));
            idea.cueBall = rounded(ghost - from * random_.from(far.low, far.high));
            if (!isWellInside(idea.cueBall, 2 * ballSize)) return {};
        } else {
            idea.cueBall = placeOf(table_, 0);
        }
        idea.aim = ghost - idea.cueBall;
        const double cut = angleBetween(idea.aim, way);
        if (!far.contains(length(idea.aim)) || !kind.cut.contains(cut)) return {};
        if (kind.toTheRight && idea.aim.x < 0) return {};
        // An error of the aim grows on both ways, and the mouth of a pocket takes this much.
        constexpr double mouth = 18;
        // Estimates, before anything is simulated, how far the ball strays at the pocket per
        // radian of error. At 1500 the mouth of 18 allows 0.012 radians, or 0.69 degrees.
        const double growth = length(idea.aim) / ballSize * length(mouthOf(target.pocket) - target.ball) /
                              std::cos(cut / degrees(1));
        if (degrees(mouth / growth) < margin_ * kind.margin) return {};
        return idea;
    }

    // The way to a pocket by one of the rails, which takes some of the speed.
    Vec overRail(Vec ball, Vec pocket) {
        // Returns the way from the ball to a point on the rail. With ball and pocket both 100 from
        // the rail and 200 apart along it, a factor of 1 puts that point at 100 and a factor of
        // 0.75 at 114. It is a guess: judge counts the rails that the ball really touched.
        const bool isLong = random_.whole(0, 1);
        const double rail = (isLong ? TABLESIZE / 2 : TABLESIZE) - ballRadius,
                     side = random_.whole(0, 1) ? rail : -rail;
        const double before = isLong ? side - ball.y : side - ball.x,
                     after = isLong ? side - pocket.y : side - pocket.x;
        const double along = isLong ? pocket.x - ball.x : pocket.y - ball.y;
        const double share =
            std::abs(before) / (std::abs(before) + std::abs(after) * random_.from(0.75, 1.15));
        return isLong ? Vec{along * share, before} : Vec{before, along * share};
    }

    bool addStep(const Kind& kind) {
        const std::vector<Target> targets = targetsOf(kind);
        std::optional<Idea> idea;
        for (int tries = 0; !idea && tries < 4000; ++tries) idea = ideaOf(kind, targets);
        if (!idea) return false;
        Places places = idea->balls;
        Physics table = table_;
        if (isFirst()) {
            places[0] = idea->cueBall;
            table = tableOf(places);
        } else {
            // New balls join the table as the last shot left it. The rounding has to be that of
            // tableOf, or replays, which builds its table from places, would start from other
            // positions.
            for (auto [ball, place] : places)
                if (!table.freeBall(int(std::ceil(place.x / VSCALE * ONE)),
                                    int(std::ceil(place.y / VSCALE * ONE)), ball))
                    return false;
        }
        for (int tries = 0; tries < 10; ++tries) {
            const int power = random_.whole(int(kind.power.low), int(kind.power.high));
            if (take(kind, *idea, places, table, shotAlong(idea->aim, power, random_.of(kind.spins))))
                return true;
        }
        return false;
    }

    // Adds a ball that the cue ball sends into a pocket after the first one has gone.
    bool addSecond(Idea& idea, Places& places, Physics& table, const Shot& shot) {
        // The shot is played without the second ball to learn the path of the cue ball, and that
        // ball is then set beside the path. The table is rebuilt from places alone, which hold the
        // cue ball only in the first step, so twoBalls belongs there.
        Ways ways;
        Physics trial = table;
        if (play(trial, shot, &ways).pots != idea.pots) return false;
        const std::vector<Vec>& way = ways[0];
        for (size_t i = 1; i < way.size(); ++i) {
            if (length(way[i] - idea.cueBall) < length(idea.aim) + 60) continue;
            for (int pocket = 0; pocket < int(T_HOLE.size()); ++pocket) {
                const Vec ahead = mouthOf(pocket) - way[i];
                if (pocket == idea.pots.begin()->second || !Range{40, 130}.contains(length(ahead))) continue;
                if (!Range{10, 50}.contains(angleBetween(ahead, way[i] - way[i - 1]))) continue;
                const Vec place = rounded(way[i] + pool::direction(ahead) * ballSize);
                // One above the first, so that pots.begin() still names the ball to be hit first.
                const int ball = idea.pots.begin()->first + 1;
                if (!isWellInside(place, ballRadius + 1)) continue;
                places[ball] = place;
                idea.pots[ball] = pocket;
                table = tableOf(places);
                return true;
            }
        }
        return false;
    }

    // A shot as it should be, with all that followed from it.
    struct Good {
        Physics after;
        Vec rest;
        double fault;
    };

    std::optional<Good> judge(const Kind& kind, const Idea& idea, const Physics& table, const Shot& shot) {
        Good good{table, {}, 0};
        Ways ways;
        const Played played = play(good.after, shot, &ways);
        if (played.pots != idea.pots) return {};
        const size_t touches = kind.way == Kind::combination || kind.way == Kind::twoBalls ? 2 : 1;
        if (played.touches.size() != touches) return {};
        if (countRails(played, idea.pots.begin()->first) != (kind.way == Kind::bank ? 1 : 0)) return {};
        const int cueRails = countRails(played, 0);
        const Vec rest = good.rest = placeOf(good.after, 0), run = rest - (idea.cueBall + idea.aim);
        if (!kind.rails.contains(cueRails) || !kind.run.contains(length(run))) return {};
        // With ahead 1 the run has to gain at least 60 along the aim, with -1 at least 60 against
        // it. With 0 both sides are 0 and every run passes.
        if (kind.ahead * dot(run, pool::direction(idea.aim)) < 60 * std::abs(kind.ahead)) return {};
        // A cue ball that lies in the halo already would ask for nothing.
        if (!isWellInside(rest, 50) || length(rest - idea.cueBall) < level_.radius + ballRadius) return {};
        if (!isHaloFree(good.after)) return {};
        if (kind.way == Kind::combination && !isWellInside(placeOf(good.after, left_), 40)) return {};

        double path = 0;
        for (size_t i = 1; i < ways[0].size(); ++i) path += length(ways[0][i] - ways[0][i - 1]);
        // Smaller is better. A path of 650 with 200 of it up to the contact adds 0.9, and a halo
        // of radius 85 whose centre is 68 from a rail adds 0.2 for what sticks out.
        good.fault = (path - length(idea.aim)) / 500 + 0.5 * (cueRails - kind.rails.low) +
                     std::max(0.0, level_.radius - distanceToRail(rest)) / level_.radius +
                     (isFirst() ? 0 : length(idea.aim) / 800) +
                     (kind.spins.size() > 1 && shot.spiny != 0 ? 0.3 : 0);
        return good;
    }

    bool isHaloFree(const Physics& table) const {
        for (int ball = 1; ball < Physics::ballCount; ++ball)
            if (table.isInPlay(ball) &&
                length(placeOf(table, ball) - placeOf(table, 0)) < level_.radius + ballRadius)
                return false;
        return true;
    }

    // The checks go from few plays to many: one in judge, up to seven in isSafe, then the search
    // in centre. As centre turns the aim, the shot is judged again, and this second result goes
    // into the level.
    bool take(const Kind& kind, Idea idea, Places places, Physics table, Shot shot) {
        if (kind.way == Kind::twoBalls && !addSecond(idea, places, table, shot)) return false;
        if (!judge(kind, idea, table, shot)) return false;
        Step step;
        step.pots = idea.pots;
        step.shot = shot;
        step.teachArea = kind.teachArea;
        if (!isSafe(step.pots, table, step.shot)) return false;
        step.margin = centre(step.pots, table, step.shot);
        if (step.margin < std::max(leastMargin, margin_ * kind.margin)) return false;
        const std::optional<Good> good = judge(kind, idea, table, step.shot);
        if (!good) return false;
        const pool::Sight sight = table.sight(step.shot.aimx, step.shot.aimy);
        if (sight.ball != idea.first) return false; // the aim line has to show it
        step.first = idea.first;
        step.ball = placeOf(table, idea.first);
        step.ghost = sight.place * (VSCALE / ONE);
        step.halo = rounded(good->rest);
        level_.fault += good->fault;
        level_.places.merge(places);
        level_.steps.push_back(step);
        table_ = good->after;
        return true;
    }

    // Balls that came later may lie in the way of the first shots.
    bool replays() const {
        Physics table = tableOf(level_.places);
        for (const Step& step : level_.steps) {
            // This tests the final aim, whereas take asked before centre had turned it.
            if (!isSafe(step.pots, table, step.shot)) return false;
            play(table, step.shot);
            // Rounding has shifted the halo by 0.71 at most, so more than 1 means that the cue
            // ball stopped elsewhere.
            if (length(placeOf(table, 0) - step.halo) > 1 || !isHaloFree(table)) return false;
        }
        return true;
    }

    const Recipe& recipe_;
    const double margin_; // degrees that each shot has to allow
    Random& random_;
    Level level_;
    Physics table_; // after the steps so far
    int left_ = 0;  // the ball that a combination leaves for the next step
};

// The ball is hit where the coach hits it, or, when it has been moved, on the way to its pocket.
Shot aimedFrom(const Step& step, Vec cueBall, Vec ball) {
    // Within 1 of its old place the ball counts as unmoved, and the coach's own ghost serves.
    // Force and spin stay as they are in either case; only the aim is new.
    Vec ghost = step.ghost;
    if (length(ball - step.ball) > 1)
        ghost = ball - pool::direction(mouthOf(step.pots.begin()->second) - ball) * ballSize;
    const Vec aim = pool::direction(ghost - cueBall) * ONE;
    Shot shot = step.shot;
    shot.aimx = int(std::lround(aim.x));
    shot.aimy = int(std::lround(aim.y));
    return shot;
}

} // namespace

bool isSafe(const std::map<int, int>& pots, const Physics& table, const Shot& shot) {
    for (int powers = leastPowers; powers > 0; --powers)
        if (!passes(pots, table, stronger(shot, powers)) || !passes(pots, table, stronger(shot, -powers)))
            return false;
    return passes(pots, table, shot);
}

std::optional<Level> makeLevel(const Recipe& recipe, double radius, double margin, Random& random) {
    return Maker(recipe, radius, margin, random).make();
}

Shares sharesOf(const Level& level, const Player& player, int tries, Random& random) {
    // Only the pots decide whether a step passes; a cue ball outside the inner ring costs the
    // medal alone. Each aim starts from where the erring shots before it left the balls. tries has
    // to be above 0 for the division.
    const Physics start = tableOf(level.places);
    Shares shares;
    for (int i = 0; i < tries; ++i) {
        Physics table = start;
        bool isCentred = true;
        const bool isPassed = std::ranges::all_of(level.steps, [&](const Step& step) {
            const Shot shot = aimedFrom(step, placeOf(table, 0), placeOf(table, step.first));
            if (play(table, erring(shot, player, random)).pots != step.pots) return false;
            isCentred &= length(placeOf(table, 0) - step.halo) <= level.radius * innerRing;
            return true;
        });
        shares.passes += isPassed;
        shares.medals += isPassed && isCentred;
    }
    return {shares.passes / tries, shares.medals / tries};
}

void setTolerances(Level& level, Random& random) {
    Physics table = tableOf(level.places);
    for (size_t i = 0; i < level.steps.size(); ++i) {
        Step& step = level.steps[i];
        step.rotationRange = step.margin;
        if (i > 0) {
            // The cue ball may lie anywhere in the last halo: nine of ten right aims from there are accepted.
            std::vector<double> angles;
            for (int tries = 0; tries < 400; ++tries) {
                // The root spreads the points evenly over the area of the halo; without it they
                // would crowd round the centre.
                const double distance = level.radius * std::sqrt(random.from(0, 1));
                const Vec from = level.steps[i - 1].halo + leftTurned({distance, 0}, random.from(0, 360));
                const Shot shot = aimedFrom(step, from, placeOf(table, step.first));
                angles.push_back(angleBetween({double(shot.aimx), double(shot.aimy)},
                                              {double(step.shot.aimx), double(step.shot.aimy)}));
            }
            std::ranges::sort(angles);
            // Of 400 sorted angles this is number 360, counted from 0, with 39 after it.
            step.rotationRange += angles[angles.size() * 9 / 10];
        }
        // Rounds down to tenths. The 1e-6 saves a value that is a hair short: 1.2999999999 gives
        // 1.3 and not 1.2.
        step.rotationRange = std::floor(step.rotationRange * 10 + 1e-6) / 10;

        // Until the shot fails, or the cue ball leaves the halo.
        auto works = [&](int powers) {
            Physics trial = table;
            return play(trial, stronger(step.shot, powers)).pots == step.pots &&
                   length(placeOf(trial, 0) - step.halo) <= level.radius;
        };
        // Starts at the forces that isSafe has already tried for the pots, and widens while both
        // directions work: good for 7 harder but only 5 softer gives 5.
        step.powerRange = leastPowers;
        while (step.powerRange < 20 && works(step.powerRange + 1) && works(-step.powerRange - 1))
            ++step.powerRange;
        play(table, step.shot);
    }
}

} // namespace maps
