#include "physics/Physics.h"

#include <algorithm>
#include <utility>

namespace pool {

namespace {

constexpr int ticksInStep = 4;

// A full stroke sends the cue ball off at 2150 pixels a second.
constexpr double strokeGain = 1.4737;
constexpr double speedOfForce = strokeGain * T_PHYSICS::HIT_COEFFICIENT / T_PHYSICS::BALL_M;
constexpr double topSpeed = speedOfForce * T_PHYSICS::HIT_MAX;
// The rim of the spin disc is a tip half a radius off the ball's centre.
constexpr double spinOfTip = surfaceGain / 2;

// Top spin can drive a ball beyond the fastest stroke, for which the sounds are made.
Touch reported(Touch touch) {
    touch.speed = std::min(touch.speed, topSpeed);
    return touch;
}

// Two things that part for less than this are still in the same touch.
constexpr int ticksOfTouch = 12;

// Touching balls that were rounded to whole units may overlap by this much.
constexpr double rounding = 3;

} // namespace

void Physics::init(const std::array<Vec, ballCount>& places) {
    for (int i = 0; i < ballCount; ++i) {
        balls_[i].stop();
        balls_[i].place = places[i];
        balls_[i].masked = balls_[i].potted = false;
    }
}

void Physics::updateMapFlag(uint16_t mask) {
    for (int i = 0; i < ballCount; ++i) balls_[i].masked = mask >> i & 1;
}

bool Physics::freeBall(int x, int y, int ball) {
    if (ball < 0 || ball >= ballCount) return false;
    Vec place{double(x), double(y)};
    if (!isOnCloth(place)) return false;
    for (int i = 0; i < ballCount; ++i) {
        if (i != ball && balls_[i].isInPlay() && length(balls_[i].place - place) < 2 * ballRadius - rounding)
            return false;
    }
    balls_[ball].place = place;
    balls_[ball].stop();
    balls_[ball].masked = balls_[ball].potted = false;
    return true;
}

void Physics::hit(const Shot& shot) {
    Ball& cue = balls_[0];
    Vec aim{double(shot.aimx), double(shot.aimy)};
    if (!cue.isInPlay() || aim == Vec()) return;
    for (Ball& ball : balls_)
        if (ball.isInPlay() && !isOnCloth(ball.place)) ball.place = ontoCloth(ball.place);

    Vec tip = Vec{double(shot.spinx), double(shot.spiny)} * (1.0 / ONE);
    if (length(tip) > 1) tip = direction(tip);
    double speed = speedOfForce * std::clamp(shot.force, 0, T_PHYSICS::HIT_MAX);
    cue.velocity = direction(aim) * speed;
    cue.roll = cue.velocity * (-tip.y * spinOfTip);
    cue.side = speed * tip.x * spinOfTip;
    ticks_ = 0;
    for (auto& times : touched_) times.fill(-ONE);
}

const Step& Physics::update() {
    step_.balls.clear();
    step_.cushions.clear();
    step_.pockets.clear();
    step_.moving = isMoving();
    if (!step_.moving) return step_;
    survey();
    for (int i = 0; i < ticksInStep; ++i) runTick();
    for (int i : moving_) balls_[i].turn(ticksInStep * tick);
    if (!isMoving()) settle();
    return step_;
}

Sight Physics::sight(double aimx, double aimy) const {
    Vec place = balls_[0].place, aim = direction({aimx, aimy}) * ONE;
    Border border = firstBorder(place, aim, never);
    double time = border.time;
    std::optional<int> first;
    for (int i = 1; i < ballCount; ++i) {
        if (!balls_[i].isInPlay()) continue;
        double meeting = timeToMeet(balls_[i].place - place, aim, 2 * ballRadius, never);
        if (meeting < time) time = meeting, first = i;
    }
    if (time == never) return {place, aim, {}, {}}; // from a cue ball off the table
    place += aim * time;
    if (first) {
        Vec ahead = direction(balls_[*first].place - place);
        Vec past = leftOf(ahead) * ONE;
        return {place, cross(ahead, aim) >= 0 ? past : past * -1, first, ahead * ONE};
    }
    if (border.kind == Border::pocket) return {place, aim, {}, {}};
    Vec away = awayFromCushion(border.id, place);
    return {place, aim - away * (2 * dot(aim, away)), {}, {}};
}

bool Physics::isMoving() const {
    return std::any_of(balls_.begin(), balls_.end(),
                       [](const Ball& ball) { return ball.isInPlay() && ball.isMoving(); });
}

// The cloth works first; then all balls fly straight on, from contact to contact in their order in time.
void Physics::runTick() {
    ++ticks_;
    for (int i : moving_) balls_[i].rubCloth();
    double left = tick;
    // Balls wedged against each other could go on for ever: they wait for the next tick.
    for (int contacts = 0; contacts < 1000; ++contacts) {
        Contact next = firstContact(left);
        double time = std::min(next.time, left);
        for (int i : moving_) balls_[i].place += balls_[i].velocity * time;
        if (next.time == never) return;
        left -= time;
        meet(next);
    }
}

// Notes the balls that move, and the pairs that could meet in the time of a step at their present speeds.
void Physics::survey() {
    constexpr double stepTime = ticksInStep * tick;
    constexpr double gain = 2 * ticksInStep * T_PHYSICS::SLIDING_FRICTION; // by spin
    std::array<double, ballCount> reach;
    moving_.clear();
    neighbours_.clear();
    for (int i = 0; i < ballCount; ++i) {
        reach[i] = ballRadius;
        if (!balls_[i].isInPlay() || balls_[i].isAtRest()) continue;
        reach[i] += (length(balls_[i].velocity) + gain) * stepTime;
        moving_.push_back(i);
    }
    for (int a : moving_) {
        for (int b = 0; b < ballCount; ++b) {
            bool isKnown = b <= a && reach[b] > ballRadius; // as a pair of b, or b is a itself
            if (isKnown || !balls_[b].isInPlay()) continue;
            Vec way = balls_[b].place - balls_[a].place;
            double far = reach[a] + reach[b];
            if (dot(way, way) <= far * far) neighbours_.push_back({a, b});
        }
    }
}

Physics::Contact Physics::firstContact(double within) const {
    Contact first;
    for (auto [a, b] : neighbours_) {
        double time = timeToMeet(balls_[b].place - balls_[a].place, balls_[a].velocity - balls_[b].velocity,
                                 2 * ballRadius, within);
        if (time < first.time) first = {time, a, b, {}};
    }
    for (int i : moving_) {
        Border border = firstBorder(balls_[i].place, balls_[i].velocity, within);
        if (border.time < first.time) first = {border.time, i, {}, border};
    }
    return first;
}

void Physics::meet(const Contact& contact) {
    int id = contact.ball;
    Ball& ball = balls_[id];
    if (contact.other) {
        for (Touch touch : collide(balls_, id, *contact.other)) {
            auto [low, high] = std::minmax(touch.ball, touch.other);
            if (isNewTouch(low, high)) step_.balls.push_back(reported(touch));
        }
    } else if (contact.border.kind == Border::cushion) {
        Touch touch{id, contact.border.id, length(ball.velocity)};
        if (isNewTouch(id, ballCount + touch.other)) step_.cushions.push_back(reported(touch));
        bounceOffCushion(ball, awayFromCushion(touch.other, ball.place));
    } else {
        step_.pockets.push_back(reported({id, contact.border.id, length(ball.velocity)}));
        ball.stop();
        ball.potted = true;
    }
    survey();
}

bool Physics::isNewTouch(int ball, int slot) {
    int last = std::exchange(touched_[ball][slot], ticks_);
    return ticks_ - last > ticksOfTouch;
}

// After a shot the balls stand on whole numbers: places that were sent or stored are then the whole truth.
void Physics::settle() {
    for (Ball& ball : balls_) {
        if (!ball.isInPlay()) continue;
        ball.stop();
        ball.place = {std::round(ball.place.x), std::round(ball.place.y)};
    }
}

} // namespace pool
