#include "physics/Ball.h"

#include <algorithm>

namespace pool {

namespace {

Quaternion operator*(const Quaternion& a, const Quaternion& b) {
    return {a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z, a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y,
            a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x, a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w};
}

} // namespace

void Ball::stop() {
    velocity = roll = {};
    side = 0;
}

void Ball::rubCloth() {
    constexpr double grip = T_PHYSICS::SLIDING_FRICTION * (1 + surfaceGain);
    Vec slip = velocity - roll;
    if (dot(slip, slip) > grip * grip) {
        Vec loss = direction(slip) * T_PHYSICS::SLIDING_FRICTION;
        velocity -= loss;
        roll += loss * surfaceGain;
    } else {
        // It rolls from here on, at the speed on which sliding would have settled.
        velocity -= slip * (1 / (1 + surfaceGain));
        double speed = length(velocity);
        velocity = speed > T_PHYSICS::ROLLING_FRICTION ? velocity * (1 - T_PHYSICS::ROLLING_FRICTION / speed)
                                                       : Vec();
        roll = velocity;
    }
    side -= std::clamp<double>(side, -T_PHYSICS::ANGE_FRICTION, T_PHYSICS::ANGE_FRICTION);
}

void Ball::turn(double seconds) {
    // Half the angle, as a vector along the axis. The library's sine may differ between machines; these terms
    // are off by two degrees in a hundred for the fastest spin, and exact for any that an eye can follow.
    double half = seconds / 2 / ballRadius;
    double x = -roll.y * half, y = roll.x * half, z = side * half;
    double square = x * x + y * y + z * z;
    double sine = 1 - square * (1.0 / 6) * (1 - square * (1.0 / 20));
    double cosine = 1 - square * (1.0 / 2) * (1 - square * (1.0 / 12));
    Quaternion q = Quaternion{cosine, x * sine, y * sine, z * sine} * orientation;
    double norm = 1 / std::sqrt(q.w * q.w + q.x * q.x + q.y * q.y + q.z * q.z);
    orientation = {q.w * norm, q.x * norm, q.y * norm, q.z * norm};
}

} // namespace pool
