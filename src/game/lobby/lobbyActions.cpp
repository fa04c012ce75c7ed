#include "game/lobby/lobbyActions.h"

#include "host/Record.h"

namespace {
std::string nameOf(int index) {
    return fill("act_mainBall_%02d", {index});
}
} // namespace

Action_mainBall::Action_mainBall(UIBase& father, int index)
    : GameAction(nameOf(index), father), clip_(nameOf(index)) {}

void Action_mainBall::ballStart() {
    active_ = true;
    action->repeatAction(clip_);
}

void Action_mainBall::ballWait() {
    active_ = false;
    play(clip_ + "_stay");
}
