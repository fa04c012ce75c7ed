#include "game/ladder/Logic_ladderBall.h"

#include <cmath>
#include <numbers>

#include "shell/define.h"
#include "toolkit/core/algorithm.h"

namespace {
constexpr int faces = 15; // never the cue ball
constexpr double scale = 3.25, speed = 5;
} // namespace

void Logic_ladderBall::StartMatch() {
    changeFace();
    turning_ = agent_.everyFrame([this, turn = 0.0, next = 1](double, double step) mutable {
        turn += speed * step;
        if (turn >= next * std::numbers::pi / 2) {
            next += 2;
            changeFace();
        }
        ball_->setRotate({std::cos(turn), 0, std::sin(turn), 0});
    });
}

void Logic_ladderBall::endMatch() {
    turning_.cancel();
    ball_.reset();
}

void Logic_ladderBall::changeFace() {
    const int face = static_cast<int>(randomf(1, faces + 1));
    ball_ = own<Logic_gameBall>(agent_, layer_, face, defaultLadderBallImage(face));
    ball_->setScale(scale);
}
