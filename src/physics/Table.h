#pragma once

#include <array>

// The table: its fixed-point unit, its geometry and the constants of its physics. Lengths are design pixels,
// with the origin at the table's centre and y upward.
inline constexpr int ONE = 65536;                          // fixed-point 1.0
inline constexpr double VSCALE = 480;                      // table pixels per physics 1.0
inline constexpr double TABLESIZE = 432;                   // half the length of the playing area
inline constexpr double BREAKZEROX = -216, BREAKZEROY = 0; // the head spot

struct Hole {
    double x, y, radius;
};
// By pocket id: the middle pockets, then the corners.
inline constexpr std::array<Hole, 6> T_HOLE{
    {{0, 240, 24}, {0, -240, 24}, {446, 232, 28}, {446, -232, 28}, {-446, -232, 28}, {-446, 232, 28}}};

struct Wall {
    double x1, y1, x2, y2;
};
// By cushion id: six rails, then the pocket jaws.
inline constexpr std::array<Wall, 18> T_WALL{{{-30, 216, -399, 216},
                                              {-432, 186, -432, -186},
                                              {-399, -216, -30, -216},
                                              {30, -216, 399, -216},
                                              {432, -186, 432, 186},
                                              {399, 216, 30, 216},
                                              {-452, 206, -432, 186},
                                              {-418, 236, -399, 216},
                                              {-452, -206, -432, -186},
                                              {-418, -236, -399, -216},
                                              {-30, -216, -24, -236},
                                              {30, -216, 24, -236},
                                              {418, -236, 399, -216},
                                              {452, -206, 432, -186},
                                              {452, 206, 432, 186},
                                              {418, 236, 399, 216},
                                              {30, 216, 24, 236},
                                              {-30, 216, -24, 236}}};

// Each is a real factor times ONE, rounded up. The cloth's three frictions are speeds lost in 1/240 second.
namespace T_PHYSICS {
inline constexpr int SLIDING_FRICTION = 197, ROLLING_FRICTION = 20, ANGE_FRICTION = 40, LINE_FRICTION = 6554;
inline constexpr int HIT_MAX = 52429, HIT_COEFFICIENT = 37356, CRASH_COEFFICIENT = 65536;
inline constexpr int LINE_CUT = -55705, LINE_ANGE_CUT = 19661;
inline constexpr int BALL_R = 1770, BALL_M = 9831;
} // namespace T_PHYSICS
