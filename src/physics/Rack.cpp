#include "physics/Rack.h"

#include "physics/Ball.h"

namespace pool {

namespace {

std::array<Vec, 16> rackApart(double gap) {
    constexpr int order[] = {1, 9, 2, 3, 8, 10, 11, 4, 12, 5, 6, 13, 7, 14, 15};
    const double apart = ballRadius + gap / 2, rowDistance = 1.7320508 * apart;
    std::array<Vec, 16> places;
    places[0] = {std::ceil(BREAKZEROX * pixel), BREAKZEROY};
    const int* ball = order;
    for (int row = 0; row < 5; ++row) {
        for (int i = 0; i <= row; ++i)
            places[*ball++] = {std::ceil(-BREAKZEROX * pixel + row * rowDistance), (2 * i - row) * apart};
    }
    return places;
}

} // namespace

std::array<Vec, 16> rack() {
    return rackApart(0);
}

std::array<Vec, 16> rack(const std::function<double()>& random) {
    constexpr double gap = 12, stray = 4; // units
    std::array<Vec, 16> places = rackApart(gap);
    auto strayed = [&](double at) { return std::round(at + stray * (2 * random() - 1)); };
    for (size_t ball = 1; ball < places.size(); ++ball)
        places[ball] = {strayed(places[ball].x), strayed(places[ball].y)};
    return places;
}

} // namespace pool
