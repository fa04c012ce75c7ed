/*
 * Plays shots on a Physics table and reports what came of them. Places outside are in pixels and
 * those inside in finer units, with tableOf and placeOf converting between them. play runs one
 * shot to its end and leaves the table as the shot left it, so callers that need the old one pass
 * a copy. Other functions here change the angle or force of a shot, add a player's random errors,
 * or thin out a recorded way.
 */
#include "Play.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace maps {

double Random::from(double low, double high) {
    return low + (high - low) * double(engine_()) / double(std::mt19937::max());
}

double Random::normal() {
    // The Box-Muller formula. Starting at 1e-9 instead of 0 keeps the logarithm finite and the
    // result within about 6.4 of 0.
    return std::sqrt(-2 * std::log(from(1e-9, 1))) * std::cos(from(0, 2 * std::numbers::pi));
}

Physics tableOf(const Places& places) {
    std::array<Vec, Physics::ballCount> where;
    // A bit that stays set marks a ball without a place: balls 0 and 1 alone leave 0xfffc.
    uint16_t missing = 0xffff;
    for (auto [ball, place] : places) {
        where[size_t(ball)] = {std::ceil(place.x / VSCALE * ONE), std::ceil(place.y / VSCALE * ONE)};
        missing &= uint16_t(~(1 << ball));
    }
    Physics table;
    table.init(where);
    table.updateMapFlag(missing);
    return table;
}

Vec placeOf(const Physics& table, int ball) {
    return table.getPosition(ball) * (VSCALE / ONE);
}

double degrees(double radians) {
    return radians * 180 / std::numbers::pi;
}

Played play(Physics& table, const Shot& shot, Ways* ways) {
    Played played;
    std::vector<int> balls;
    for (int ball = 0; ball < Physics::ballCount; ++ball)
        if (table.isInPlay(ball)) balls.push_back(ball);
    // A potted ball gets its last place in the loop over the pockets and is in pots from then on,
    // so nothing more is added for it here. Ways are appended to, so they should come in empty.
    auto keep = [&] {
        if (!ways) return;
        for (int ball : balls)
            if (!played.pots.contains(ball)) (*ways)[ball].push_back(placeOf(table, ball));
    };
    keep();
    table.hit(shot);
    for (const pool::Step* step = &table.update(); step->moving; step = &table.update()) {
        for (const pool::Touch& touch : step->balls)
            played.touches.insert(std::minmax(touch.ball, touch.other));
        for (const pool::Touch& touch : step->cushions) played.cushions[touch.ball].push_back(touch.other);
        for (const pool::Touch& touch : step->pockets) {
            played.speed = std::max(played.speed, touch.speed * VSCALE / ONE);
            if (ways) (*ways)[touch.ball].push_back(placeOf(table, touch.ball));
            played.pots[touch.ball] = touch.other;
        }
        keep();
    }
    return played;
}

int forceOf(int power) {
    // Rounded up, because stronger truncates when it reads the power back and could otherwise land
    // one step too low.
    return int(std::ceil(power / 99.0 * T_PHYSICS::HIT_MAX));
}

Shot shotAlong(Vec way, int power, double spin) {
    const Vec aim = pool::direction(way) * ONE;
    return {forceOf(power), int(std::lround(aim.x)), int(std::lround(aim.y)), 0,
            int(std::lround(spin * ONE))};
}

Shot turned(const Shot& shot, double degrees) {
    const double angle = degrees * std::numbers::pi / 180, c = std::cos(angle), s = std::sin(angle);
    Shot result = shot;
    result.aimx = int(std::lround(shot.aimx * c - shot.aimy * s));
    result.aimy = int(std::lround(shot.aimx * s + shot.aimy * c));
    return result;
}

Shot stronger(const Shot& shot, int powers) {
    Shot result = shot;
    const int power = int(double(shot.force) / T_PHYSICS::HIT_MAX * 99);
    result.force = forceOf(std::clamp(power + powers, 1, 99));
    return result;
}

Shot erring(const Shot& shot, const Player& player, Random& random) {
    const Shot aimed = turned(shot, player.aim * random.normal());
    return stronger(aimed, int(std::lround(player.power * random.normal())));
}

std::vector<Vec> outline(const std::vector<Vec>& places) {
    constexpr double off = 2;
    if (places.size() < 3) return places;
    const Vec from = places.front(), way = places.back() - from;
    size_t furthest = 0;
    double distance = off;
    for (size_t i = 1; i + 1 < places.size(); ++i) {
        const Vec here = places[i] - from;
        // The 1.0 avoids a division by 0 when the way ends where it began.
        const double along = std::clamp(dot(here, way) / std::max(dot(way, way), 1.0), 0.0, 1.0);
        const double aside = length(here - way * along);
        if (aside > distance) furthest = i, distance = aside;
    }
    // No place lies more than 2 aside: {0, 0}, {5, 1}, {10, 0} loses its middle one.
    if (furthest == 0) return {places.front(), places.back()};
    std::vector<Vec> path = outline({places.begin(), places.begin() + long(furthest) + 1});
    const std::vector<Vec> rest = outline({places.begin() + long(furthest), places.end()});
    // Both halves contain the furthest place, so the second one's copy is skipped.
    path.insert(path.end(), rest.begin() + 1, rest.end());
    return path;
}

} // namespace maps
