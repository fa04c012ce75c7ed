#include "server/Referee.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "physics/Ai.h"
#include "physics/Rack.h"

namespace server {

using pool::Vec;

namespace {
constexpr int eight = 8, spots = 7, stripes = 15;

int groupOf(int ball) {
    return ball < eight ? spots : stripes;
}
int ballsOf(int group) { // as bits
    return group == spots ? 0x00fe : 0xfe00;
}
} // namespace

Referee::Referee(const std::function<double()>& random, int breaker) : turn_(breaker) {
    table_.init(pool::rack(random));
}

Referee::Referee(const pool::Physics& table, int group)
    : table_(table),
      turn_(0),
      ballInHand_(false),
      isBreak_(false),
      gone_(mapFlag()),
      groups_{group, group ? spots + stripes - group : 0} {}

uint16_t Referee::mapFlag() const {
    uint16_t mask = 0;
    for (int ball = 0; ball < pool::Physics::ballCount; ++ball)
        if (!table_.isInPlay(ball)) mask |= uint16_t(1 << ball);
    return mask;
}

bool Referee::isCleared(int seat) const {
    const int group = groups_[size_t(seat)];
    return group != 0 && !(ballsOf(group) & ~mapFlag());
}

void Referee::change() {
    turn_ = 1 - turn_;
    gone_ = mapFlag();
}

pool::Targets Referee::targets(int seat) const {
    const int group = groups_[size_t(seat)];
    if (isCleared(seat)) return {eight};
    pool::Targets balls;
    for (int ball = 1; ball < pool::Physics::ballCount; ++ball)
        if (table_.isInPlay(ball) && (group == 0 || (ball != eight && groupOf(ball) == group)))
            balls.push_back(ball);
    return balls;
}

bool Referee::place(Vec cueBall) {
    if (!ballInHand_ || (isBreak_ && cueBall.x > std::ceil(BREAKZEROX * ONE / VSCALE))) return false;
    return table_.freeBall(int(cueBall.x), int(cueBall.y), 0);
}

// On its spot, or as near to it as there is room, along the table's length.
void Referee::spot(int ball, double x) {
    const int start = int(std::ceil(x * ONE / VSCALE)), step = T_PHYSICS::BALL_R / 4;
    for (int n = 0;; ++n)
        for (int side : {1, -1})
            if (table_.freeBall(start + side * n * step, 0, ball) || n > 400) return;
}

Referee::Verdict Referee::foul(Foul foul, double seconds) {
    if (!table_.isInPlay(0) || isBreak_) spot(0, BREAKZEROX);
    change();
    ballInHand_ = true;
    Verdict verdict;
    verdict.foul = foul;
    verdict.changes = true;
    verdict.seconds = seconds;
    return verdict;
}

Referee::Verdict Referee::timeOut() {
    return foul(time, 0);
}

Referee::Verdict Referee::play(const pool::Shot& shot, std::optional<Vec> cueBall) {
    if (cueBall) place(*cueBall);
    const int shooter = turn_;
    const bool wasBreak = isBreak_, wasCleared = isCleared(shooter);
    const pool::Targets targets = this->targets(shooter);
    ballInHand_ = false;
    const pool::Outcome outcome = pool::playOut(table_, shot);
    isBreak_ &= !outcome.first; // a rack that nobody has touched is still to be broken

    const bool potted = std::ranges::any_of(outcome.potted, [](int ball) { return ball != 0; });
    const Foul wrong = outcome.isPotted(0)                                ? scratch
                       : !outcome.first                                   ? noBall
                       : std::ranges::count(targets, *outcome.first) == 0 ? wrongBall
                       : !potted && !outcome.cushion                      ? noCushion
                                                                          : none;
    Verdict verdict;
    verdict.seconds = outcome.seconds;
    if (outcome.isPotted(eight)) {
        if (!wasBreak) {
            verdict.foul = wrong;
            verdict.isEarly = !wasCleared;
            verdict.winner = wasCleared && wrong == none ? shooter : 1 - shooter;
            verdict.isClearance = verdict.winner == shooter && !(gone_ & ballsOf(groups_[size_t(shooter)]));
            return verdict;
        }
        spot(eight, -BREAKZEROX);
    }
    if (wrong != none) return foul(wrong, outcome.seconds);

    const int group = groups_[size_t(shooter)];
    bool goesOn = potted;
    if (!wasBreak && group == 0 && potted) {
        choose(outcome);
        verdict.chosen = true;
    } else if (group != 0) {
        goesOn = std::ranges::any_of(outcome.potted, [&](int ball) { return groupOf(ball) == group; });
    }
    verdict.changes = !goesOn;
    if (verdict.changes) change();
    return verdict;
}

// The first ball that falls after the break decides.
void Referee::choose(const pool::Outcome& outcome) {
    const int group = groupOf(outcome.potted.front());
    groups_[size_t(turn_)] = group;
    groups_[size_t(1 - turn_)] = spots + stripes - group;
}

} // namespace server
