#include "physics/Rack.h"

#include "physics/Ball.h"

namespace pool {

std::array<Vec, 16> rack() {
    constexpr int order[] = {1, 9, 2, 3, 8, 10, 11, 4, 12, 5, 6, 13, 7, 14, 15};
    constexpr double rowDistance = 1.7320508 * ballRadius;
    std::array<Vec, 16> places;
    places[0] = {std::ceil(BREAKZEROX * pixel), BREAKZEROY};
    const int* ball = order;
    for (int row = 0; row < 5; ++row) {
        for (int i = 0; i <= row; ++i)
            places[*ball++] = {std::ceil(-BREAKZEROX * pixel + row * rowDistance),
                               (2 * i - row) * ballRadius};
    }
    return places;
}

} // namespace pool
