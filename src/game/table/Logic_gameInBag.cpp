#include "game/table/Logic_gameInBag.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <vector>

#include "physics/Table.h"
#include "shell/formula.h"
#include "toolkit/core/algorithm.h"

namespace {

// Scale and brightness fall by so much over a phase.
struct Phase {
    double duration, fScale, toScale, fBrightness, toBrightness;
    Point from{}, to{};
    double radius = 0; // more than 0: circles around `to`
};

constexpr Phase slowSpeed{0.2, 1, 0.3, 1, 1}, midSpeed{0.2, 1, 0.1, 1, 0.1},
    midRotate{0.3, 0.9, 0.3, 0.9, 1, {}, {}, 12}, heightSpeed1{0.2, 1, 0, 1, 0},
    heightSpeed2{0.1, 1, 0, 1, 0}, heightSpeed3{0.2, 1, 0.3, 1, 1};

// Behind a pocket's centre, and in front of it.
struct Rim {
    Point inside, outside;
};
constexpr Rim rims[] = {{{0, 248}, {0, 230}},       {{0, -248}, {0, -230}},       {{455, 239}, {439, 223}},
                        {{455, -239}, {439, -223}}, {{-455, -239}, {-439, -223}}, {{-455, 239}, {-439, 223}}};

Phase along(Phase phase, Point from, Point to) {
    phase.from = from, phase.to = to;
    return phase;
}

std::vector<Phase> phasesOf(int pocket, double speed, Point from) {
    const Hole& hole = T_HOLE.at(size_t(pocket));
    const Point centre = formula::table2ccs(hole.x, hole.y);
    if (speed <= 300) return {along(slowSpeed, from, centre)};
    const double travel = formula::distance(from.x, from.y, centre.x, centre.y) / speed;
    if (speed <= 1000) {
        std::vector<Phase> phases{along(midSpeed, from, centre), along(midRotate, centre, centre)};
        phases[0].duration = travel;
        return phases;
    }
    const Rim& rim = rims[pocket];
    const Point inside = formula::table2ccs(rim.inside.x, rim.inside.y),
                outside = formula::table2ccs(rim.outside.x, rim.outside.y);
    std::vector<Phase> phases{along(heightSpeed1, from, inside), along(heightSpeed2, inside, outside),
                              along(heightSpeed3, outside, outside)};
    phases[0].duration = travel;
    return phases;
}

} // namespace

struct Logic_gameInBag::Drop {
    Own<Logic_gameBall> ball;
    std::vector<Phase> phases;
    double speed;
    bool clockwise;
    Rotation rotation;
};

Point Logic_gameInBag::flyGoalPos(int pocket) {
    constexpr std::array<Point, 6> places = {
        {{480, 186}, {480, 570}, {888, 190}, {888, 564}, {80, 566}, {80, 196}}};
    const Point& place = places.at(size_t(pocket));
    return formula::orvik2ccs(place.x, place.y);
}

void Logic_gameInBag::inBagAnimation(BallLayer& layer, const Logic_gameBall& ball, int pocket, double speed,
                                     Rotation rotation) {
    const Point from = ball.getPosition();
    auto drop = std::make_shared<Drop>(Drop{own<Logic_gameBall>(agent_, layer, ball.index, ball.getSkin()),
                                            phasesOf(pocket, speed, from), speed, checkRandom(50),
                                            std::move(rotation)});
    drop->ball->setPosition(from.x, from.y);
    drop->ball->setRotate(drop->rotation()); // else its first frame would be that of a new ball
    drops_.insert(drop);
    run(drop, 0);
}

void Logic_gameInBag::run(DropPtr drop, size_t index) {
    if (index == drop->phases.size()) {
        drops_.erase(drop);
        return;
    }
    auto timer = std::make_shared<Timer>();
    *timer = agent_.everyFrame([this, drop, index, timer, elapsed = 0.0](double, double step) mutable {
        const Phase& phase = drop->phases[index];
        Logic_gameBall& ball = *drop->ball;
        elapsed += step;
        const bool over = elapsed >= phase.duration;
        const double share = over ? 1 : elapsed / phase.duration;
        ball.setRotate(drop->rotation());
        if (phase.radius > 0) {
            const double turn = drop->speed / (2 * std::numbers::pi * phase.radius) * elapsed;
            const Point rim{phase.radius * std::cos(turn), phase.radius * std::sin(turn)};
            ball.setPosition(phase.to.x + (drop->clockwise ? rim.x : rim.y),
                             phase.to.y + (drop->clockwise ? rim.y : rim.x));
        } else {
            ball.setPosition(phase.from.x + (phase.to.x - phase.from.x) * share,
                             phase.from.y + (phase.to.y - phase.from.y) * share);
        }
        ball.setScale(phase.fScale - phase.toScale * share);
        ball.setBrightness(phase.fBrightness - phase.toBrightness * share);
        if (!over) return;
        timer->cancel();
        run(drop, index + 1);
    });
}
