#pragma once

#include <cmath>

namespace pool {

struct Vec {
    double x = 0, y = 0;

    bool operator==(const Vec&) const = default;
    Vec& operator+=(Vec b) { return *this = {x + b.x, y + b.y}; }
    Vec& operator-=(Vec b) { return *this = {x - b.x, y - b.y}; }
};

inline Vec operator+(Vec a, Vec b) {
    return a += b;
}
inline Vec operator-(Vec a, Vec b) {
    return a -= b;
}
inline Vec operator*(Vec a, double factor) {
    return {a.x * factor, a.y * factor};
}

inline double dot(Vec a, Vec b) {
    return a.x * b.x + a.y * b.y;
}
inline double cross(Vec a, Vec b) {
    return a.x * b.y - a.y * b.x;
}
inline double length(Vec a) {
    return std::sqrt(dot(a, a));
}
// A quarter turn counter-clockwise.
inline Vec leftOf(Vec a) {
    return {-a.y, a.x};
}

// Of length 1; a vector without length has no direction, and points right.
inline Vec direction(Vec a) {
    double size = length(a);
    return size > 0 ? a * (1 / size) : Vec{1, 0};
}

} // namespace pool
