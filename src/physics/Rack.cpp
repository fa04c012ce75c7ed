/*
 * Lays out the starting places, with the cue ball's at index 0. Rows are computed first, then the
 * places stray a little if a random source is given; a shuffled rack swaps its places before the
 * cue ball's goes in front.
 */
#include "physics/Rack.h"

#include <algorithm>
#include <span>

#include "physics/Ball.h"

namespace pool {

namespace {

const Vec headSpot{std::ceil(BREAKZEROX * pixel), BREAKZEROY};
constexpr double handGap = 12; // units between balls that people rack

// Row by row from the foot spot: a triangle, or a diamond of nine.
std::vector<Vec> spots(int count, double gap) {
    const double apart = ballRadius + gap / 2, rowDistance = 1.7320508 * apart;
    std::vector<Vec> places;
    for (int row = 0, width = 1; int(places.size()) < count; ++row) {
        for (int i = 0; i < width; ++i)
            places.push_back(
                {std::ceil(-BREAKZEROX * pixel + row * rowDistance), (2 * i - width + 1) * apart});
        // Fifteen balls give rows of 1 to 5; nine give 1, 2, 3, 2, 1.
        width += count == 9 && row >= 2 ? -1 : 1;
    }
    return places;
}

void stray(std::span<Vec> balls, const std::function<double()>& random) {
    constexpr double most = 4;
    // With random() in 0..1 a coordinate shifts by up to 4 units, so neighbours in a row use up
    // about 8 of their gap of 12.
    auto strayed = [&](double at) { return std::round(at + most * (2 * random() - 1)); };
    for (Vec& place : balls) place = {strayed(place.x), strayed(place.y)};
}

std::array<Vec, 16> rackApart(double gap) {
    // The 8 comes fifth, which is the middle of the third row.
    constexpr int order[] = {1, 9, 2, 3, 8, 10, 11, 4, 12, 5, 6, 13, 7, 14, 15};
    std::array<Vec, 16> places{headSpot};
    const int* ball = order;
    for (const Vec& spot : spots(15, gap)) places[size_t(*ball++)] = spot;
    return places;
}

} // namespace

std::array<Vec, 16> rack() {
    return rackApart(0);
}

std::array<Vec, 16> rack(const std::function<double()>& random) {
    std::array<Vec, 16> places = rackApart(handGap);
    stray(std::span(places).subspan(1), random);
    return places;
}

std::vector<Vec> shuffledRack(int balls, const std::function<double()>& random) {
    std::vector<Vec> places = spots(balls, handGap);
    stray(places, random);
    // The min keeps the index in range if random() answers exactly 1.
    for (size_t left = places.size(); left > 1; --left)
        std::swap(places[left - 1], places[std::min(left - 1, size_t(random() * double(left)))]);
    places.insert(places.begin(), headSpot);
    return places;
}

} // namespace pool
