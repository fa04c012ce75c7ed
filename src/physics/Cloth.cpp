#include "physics/Cloth.h"

#include <algorithm>

namespace pool {

namespace {

struct Cushion {
    Vec from, to, along; // along has length 1
    double length;
};

const std::array<Cushion, T_WALL.size()> cushions = [] {
    std::array<Cushion, T_WALL.size()> all;
    for (size_t i = 0; i < all.size(); ++i) {
        Vec from = Vec{T_WALL[i].x1, T_WALL[i].y1} * pixel, to = Vec{T_WALL[i].x2, T_WALL[i].y2} * pixel;
        all[i] = {from, to, direction(to - from), length(to - from)};
    }
    return all;
}();

// Inside this rectangle a ball touches no cushion and no pocket.
constexpr double openX = TABLESIZE * pixel - ballRadius, openY = TABLESIZE / 2 * pixel - ballRadius;

bool isOpen(Vec place) {
    return std::abs(place.x) <= openX && std::abs(place.y) <= openY;
}

Vec pocketCentre(int pocket) {
    return Vec{T_HOLE[pocket].x, T_HOLE[pocket].y} * pixel;
}

// A ball needs a moment over the hole to drop, so a fast one must get deeper into the pocket, and the jaws
// may still throw it out. Deeper than `deepest` it would pass behind them.
double pocketReach(int pocket, double speed) {
    constexpr double dropTime = 0.004, deepest = 8 * pixel;
    return T_HOLE[pocket].radius * pixel - std::min(speed * dropTime, deepest);
}

double timeToCushion(const Cushion& cushion, Vec place, Vec velocity, double within) {
    double distance = cross(cushion.along, place - cushion.from), parting = cross(cushion.along, velocity);
    if (distance < 0) distance = -distance, parting = -parting;
    if (parting < -stillness) {
        double time = std::max(0.0, (distance - ballRadius) / -parting);
        double foot = dot(cushion.along, place + velocity * time - cushion.from);
        if (foot >= 0 && foot <= cushion.length) return time <= within ? time : never;
    }
    return std::min(timeToMeet(cushion.from - place, velocity, ballRadius, within),
                    timeToMeet(cushion.to - place, velocity, ballRadius, within));
}

Vec fromCushion(const Cushion& cushion, Vec place) {
    double foot = std::clamp(dot(cushion.along, place - cushion.from), 0.0, cushion.length);
    return place - cushion.from - cushion.along * foot;
}

} // namespace

Border firstBorder(Vec place, Vec velocity, double within) {
    if (isOpen(place) && isOpen(place + velocity * within)) return {};
    Border first;
    auto consider = [&](Border::Kind kind, int id, double time) {
        if (time < first.time) first = {kind, id, time};
    };
    double speed = length(velocity);
    for (int i = 0; i < int(T_HOLE.size()); ++i) {
        Vec ahead = pocketCentre(i) - place;
        double reach = pocketReach(i, speed);
        bool inside = dot(ahead, ahead) < reach * reach;
        consider(Border::pocket, i, inside ? 0 : timeToMeet(ahead, velocity, reach, within));
    }
    for (int i = 0; i < int(cushions.size()); ++i)
        consider(Border::cushion, i, timeToCushion(cushions[i], place, velocity, within));
    return first;
}

Vec awayFromCushion(int cushion, Vec place) {
    return direction(fromCushion(cushions[cushion], place));
}

bool isOnCloth(Vec place) {
    if (isOpen(place)) return true;
    // Beyond it only the mouths of the pockets are left, and nothing behind the rails. Balls at rest were
    // rounded by up to a unit.
    constexpr double behind = 2 * ballRadius - 2;
    if (std::abs(place.x) > openX + behind || std::abs(place.y) > openY + behind) return false;
    for (auto& cushion : cushions)
        if (length(fromCushion(cushion, place)) < ballRadius - 1) return false;
    for (int i = 0; i < int(T_HOLE.size()); ++i)
        if (length(pocketCentre(i) - place) < pocketReach(i, 0) - 1) return false;
    return true;
}

Vec ontoCloth(Vec place) {
    return {std::clamp(place.x, -openX, openX), std::clamp(place.y, -openY, openY)};
}

} // namespace pool
