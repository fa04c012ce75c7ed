#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <vector>

#include "host/RtAgent.h"

namespace ui {

// How a node's drags become one scroll value. The value grows as the finger moves towards smaller
// coordinates; the caller moves its content to minus the value.
struct ScrollSettings {
    enum class Axis { x, y };

    Axis axis = Axis::x;
    RtAgent* rtAgent = nullptr; // carries the fling; without one, the toolkit's own
    std::function<double()> getPosition;
    std::function<void(double)> setPosition;
    double minValue = 0, maxValue = std::numeric_limits<double>::infinity(); // read anew at every use
    double elasticBound = 300; // what an overshoot approaches; 0 stops hard
    double friction = 0;       // units per second per second
    double maxVelocity = std::numeric_limits<double>::infinity();
    double elasticRatio = 100;                                    // pulls an overshoot back
    double minElasticVelocity = 50;                               // least speed of the way back
    std::vector<double> pinlist;                                  // where the value may rest; ascending
    double pinFriction = 0;                                       // speed lost at a pin
    double pinGravity = 0;                                        // acceleration towards the pin
    std::function<int(double value, double velocity)> nearestPin; // the pin to report; counts from 1
};

} // namespace ui
