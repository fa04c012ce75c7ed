#include "game/famous/peak/Logic_poolPeakChallengeTest.h"

#include <bit>
#include <cmath>

#include "shell/formula.h"
#include "toolkit/core/algorithm.h"

Logic_poolPeakChallengeTest::Logic_poolPeakChallengeTest(Scene_table& scene)
    : Logic_poolGeneral(scene, {{0, {BREAKZEROX, BREAKZEROY}}}) {}

int Logic_poolPeakChallengeTest::ballsInPlay() const {
    return pool::Physics::ballCount - std::popcount(uint16_t(getMapFlag() & ~1));
}

void Logic_poolPeakChallengeTest::createOneBall(const PeakBall& kind) {
    constexpr int tries = 10000; // the table has room for far more balls than there are
    const int free = std::countr_zero(uint16_t(getMapFlag() & ~1));
    if (free == pool::Physics::ballCount) return;
    for (int i = 0; i < tries; ++i) {
        const Point place =
            formula::table2physics(std::floor(randomf(-203, 400)), std::floor(randomf(-197, 198)));
        if (!placeBall(free, {place.x, place.y})) continue;
        kinds_[size_t(free)] = &kind;
        ball(free).setSkin(kind.skin());
        return;
    }
}
