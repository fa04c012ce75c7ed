#include "shell/formula.h"

#include <cmath>
#include <numbers>

#include "shell/define.h"

namespace formula {

double distance(double x1, double y1, double x2, double y2) {
    return std::hypot(x2 - x1, y2 - y1);
}

int getSpinArea(double x, double y) {
    double length = std::hypot(x, y);
    if (length < 0.2) return 5;
    double degrees = std::acos(x / length) * 180 / std::numbers::pi;
    if (degrees <= 45) return 4;
    if (degrees <= 135) return y >= 0 ? 3 : 1;
    return 2;
}

Point table2ccs(double x, double y) {
    return {x + XZERO, -y + YZERO - HEIGHT};
}
Point ccs2table(double x, double y) {
    return {x - XZERO, -y + YZERO - HEIGHT};
}

Point table2physics(double x, double y) {
    return {std::ceil(x / VSCALE * ONE), std::ceil(y / VSCALE * ONE)};
}
Point physics2table(double x, double y) {
    return {x * VSCALE / ONE, y * VSCALE / ONE};
}

Point orvik2table(double x, double y) {
    return {x - XZERO, YZERO - y};
}
Point table2orvik(double x, double y) {
    return {x + XZERO, YZERO - y};
}
Point orvik2ccs(double x, double y) {
    return {x, y - HEIGHT};
}
Point ccs2orvik(double x, double y) {
    return {x, HEIGHT + y};
}

Point physics2ccs(double x, double y) {
    Point table = physics2table(x, y);
    return table2ccs(table.x, table.y);
}
Point ccs2physics(double x, double y) {
    Point table = ccs2table(x, y);
    return table2physics(table.x, table.y);
}
Point physics2orvik(double x, double y) {
    Point table = physics2table(x, y);
    return table2orvik(table.x, table.y);
}
Point orvik2physics(double x, double y) {
    Point table = orvik2table(x, y);
    return table2physics(table.x, table.y);
}

int forceOfPower(double power) {
    return static_cast<int>(std::ceil(power / 99 * T_PHYSICS::HIT_MAX));
}
int powerOfForce(double force) {
    return static_cast<int>(std::ceil(force / T_PHYSICS::HIT_MAX * 99));
}

} // namespace formula
