/*
 * Gives a number's sign and compares numbers within a fixed tolerance.
 */
#pragma once

#include <algorithm>
#include <cmath>

inline double sign(double n) {
    return n > 0 ? 1 : n < 0 ? -1 : 0;
}
inline bool epsEqual(double a, double b) {
    return std::abs(a - b) < 0.000001;
}
