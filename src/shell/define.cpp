#include "shell/define.h"

#include <fmt/format.h>

std::string defaultBallImage(int ball) {
    return fmt::format("res://ani/asset/game/img/ball{}.png", ball);
}

std::string defaultLadderBallImage(int ball) {
    return ball == 0 ? "res://ani/asset/general/img/ball_0.png"
                     : fmt::format("res://ani/asset/general/img/ball_{:02}.png", ball);
}
