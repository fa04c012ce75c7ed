#include "physics/Collision.h"

#include <algorithm>

namespace pool {

namespace {

constexpr double factor(int constant) {
    return double(constant) / ONE;
}

// Two balls that lie against each other, or nearly.
struct Pair {
    int a, b;
    Vec ahead;    // from a to b, of length 1
    double depth; // by which they are pressed into each other; below 0 there is a gap
};

// Polished balls don't rub each other: they only exchange speed along the line of their centres.
void push(std::span<Ball> balls, const Pair& pair, double speed) {
    balls[pair.a].velocity -= pair.ahead * speed;
    balls[pair.b].velocity += pair.ahead * speed;
}

double closingSpeed(std::span<Ball> balls, const Pair& pair) {
    return dot(balls[pair.a].velocity - balls[pair.b].velocity, pair.ahead);
}

Touch touch(std::span<Ball> balls, const Pair& pair) {
    double a = length(balls[pair.a].velocity), b = length(balls[pair.b].velocity);
    return a >= b ? Touch{pair.a, pair.b, a} : Touch{pair.b, pair.a, b};
}

// The pair itself first, then all that lies against either, and so on through a whole rack.
std::vector<Pair> pairsAround(std::span<Ball> balls, int a, int b) {
    constexpr double nearly = 0.2 * pixel;
    std::vector<Pair> pairs{{a, b, direction(balls[b].place - balls[a].place), 0}};
    std::vector<int> group{a, b};
    for (size_t i = 0; i < group.size(); ++i) {
        for (int other = 0; other < int(balls.size()); ++other) {
            Vec way = balls[other].place - balls[group[i]].place;
            double gap = length(way) - 2 * ballRadius;
            if (gap > nearly || !balls[other].isInPlay()) continue;
            size_t known = std::find(group.begin(), group.end(), other) - group.begin();
            if (known <= i || (i == 0 && known == 1)) continue; // itself, or seen from the other side
            if (known == group.size()) group.push_back(other);
            pairs.push_back({group[i], other, direction(way), std::min(-gap, 0.0)});
        }
    }
    return pairs;
}

// In a rack the balls are pressed together all at once, and how the blow spreads depends on that. So here
// they are springs for the short time of a contact, in which they hardly move.
std::vector<Touch> squeeze(std::span<Ball> balls, std::vector<Pair>& pairs) {
    constexpr double pi = 3.14159265358979;
    constexpr double contactTime = 0.0003, moment = contactTime / 40; // seconds
    constexpr double stiffness = pi * pi / (2 * contactTime * contactTime);
    std::vector<Touch> touches;
    bool pressed = true;
    for (int moments = 0; pressed && moments < 4000; ++moments) {
        for (Pair& pair : pairs) {
            bool wasOpen = pair.depth <= 0;
            double closing = closingSpeed(balls, pair);
            pair.depth += closing * moment;
            if (wasOpen && pair.depth > 0) touches.push_back(touch(balls, pair));
        }
        pressed = false;
        for (const Pair& pair : pairs) {
            if (pair.depth <= 0) continue;
            // Parting, they give back a little less: the steps in time must not add energy.
            double elasticity = closingSpeed(balls, pair) < 0 ? 0.998 : 1;
            push(balls, pair, pair.depth * stiffness * elasticity * moment);
            pressed = true;
        }
    }
    return touches;
}

} // namespace

std::vector<Touch> collide(std::span<Ball> balls, int a, int b) {
    std::vector<Pair> pairs = pairsAround(balls, a, b);
    if (pairs.size() > 1) return squeeze(balls, pairs);
    Touch only = touch(balls, pairs[0]);
    push(balls, pairs[0], closingSpeed(balls, pairs[0]) * (1 + factor(T_PHYSICS::CRASH_COEFFICIENT)) / 2);
    return {only};
}

void bounceOffCushion(Ball& ball, Vec away) {
    Vec along = leftOf(away);
    double kick = -dot(ball.velocity, away) * (1 - factor(T_PHYSICS::LINE_CUT));
    // The rubber grips the ball's surface until it no longer slips, or as hard as it can: so side spin
    // becomes speed along the rail. The nose reaches over the ball's middle and presses it down, which
    // doubles the hold.
    double slip = dot(ball.velocity, along) - ball.side;
    double most = 2 * kick * factor(T_PHYSICS::LINE_FRICTION);
    // std::clamp wants a `most` above 0, which a ball that leaves already doesn't give.
    double grip = std::min(std::max(slip / (1 + surfaceGain), -most), most);
    ball.velocity += away * kick - along * grip;
    ball.side += grip * surfaceGain;
    ball.roll -= away * (dot(ball.roll, away) * (1 + factor(T_PHYSICS::LINE_ANGE_CUT)));
}

} // namespace pool
