#pragma once

#include <span>
#include <vector>

#include "physics/Ball.h"

// What a contact does to the balls in it.
namespace pool {

struct Touch {
    int ball = 0;
    int other = 0;    // a ball, cushion or pocket
    double speed = 0; // of the ball before the contact
};

// Two balls meet, with all that lie against them. Answers who touched whom, the faster ball first.
std::vector<Touch> collide(std::span<Ball> balls, int a, int b);

// `away` leads from the cushion to the ball and has length 1.
void bounceOffCushion(Ball& ball, Vec away);

} // namespace pool
