/*
 * Throws random speeds and spins at the collision code and checks that energy does not grow and
 * that momentum between balls is kept. Two to six balls in a row are tested first, then a lone
 * ball against cloth and cushion.
 */
#include "physics/Collision.h"

#include <gtest/gtest.h>

#include "Playing.h"

namespace pool {

namespace {

double energy(std::span<const Ball> balls) {
    double sum = 0;
    for (auto& ball : balls)
        sum += dot(ball.velocity, ball.velocity) + 0.4 * (dot(ball.roll, ball.roll) + ball.side * ball.side);
    return sum;
}

// Whatever the spins, and however many balls lie against each other.
TEST(Collision, nothingGainsEnergy) {
    Dice dice;
    auto speeds = [&] { return Vec{dice.number(-300, 300) * 1000.0, dice.number(-300, 300) * 1000.0}; };
    for (int n = 0; n < 1000; ++n) {
        std::vector<Ball> balls(dice.number(2, 6));
        for (size_t i = 0; i < balls.size(); ++i) {
            balls[i].place = {i * 2 * ballRadius, i % 3 * 30.0};
            balls[i].roll = speeds();
        }
        balls[0].velocity = {300000, dice.number(-1000, 1000) * 100.0};
        double before = energy(balls);
        // Only ball 0 travels before the hit, so its velocity is the whole momentum; what is left
        // after taking off each ball's share must be about zero.
        Vec momentum = balls[0].velocity;
        ASSERT_FALSE(collide(balls, 0, 1).empty());
        ASSERT_LE(energy(balls), before * (1 + 1e-12)) << n;
        ASSERT_GE(energy(balls), before * 0.99) << n;
        for (auto& ball : balls) momentum -= ball.velocity;
        ASSERT_LT(length(momentum), 1e-3) << n;

        Ball ball;
        // The x speed is at most -1, which drives the ball against the {1, 0} given for the
        // cushion; at zero or above it would not be moving into it.
        ball.velocity = {-std::abs(speeds().x) - 1, speeds().y};
        ball.roll = speeds();
        ball.side = speeds().x;
        for (auto change : {+[](Ball& b) { b.rubCloth(); }, +[](Ball& b) { bounceOffCushion(b, {1, 0}); }}) {
            before = energy({&ball, 1});
            change(ball);
            ASSERT_LE(energy({&ball, 1}), before * (1 + 1e-12)) << n;
        }
    }
}

} // namespace

} // namespace pool
