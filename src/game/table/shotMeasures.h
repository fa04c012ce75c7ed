#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

#include "physics/Table.h"
#include "physics/Vec.h"

// What is said of a shot in words: praise, the lights of a lesson, its coach.

// Where the tip meets the cue ball.
enum class SpinArea { none, top, back, left, right };

// An offset as a `Shot` has it.
inline SpinArea spinAreaOf(double spinx, double spiny) {
    if (std::hypot(spinx, spiny) < ONE / 3.0) return SpinArea::none;
    const double at = std::atan2(spiny, spinx) * 180 / std::numbers::pi;
    if (at >= -150 && at <= -30) return SpinArea::top;
    if (at >= 30 && at <= 150) return SpinArea::back;
    return std::abs(at) > 150 ? SpinArea::left : SpinArea::right;
}

// Between two directions, from 0 to 180 degrees; 0 when one of them has no length.
inline double degreesBetween(pool::Vec a, pool::Vec b) {
    const double lengths = pool::length(a) * pool::length(b);
    if (lengths == 0) return 0;
    return std::acos(std::clamp(pool::dot(a, b) / lengths, -1.0, 1.0)) * 180 / std::numbers::pi;
}
