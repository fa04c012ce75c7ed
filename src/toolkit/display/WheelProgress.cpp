/*
 * Shows part of a picture as a fan of triangles around its centre. setValue works out the fan's
 * rim along the edge of the square, and draw joins neighbouring rim points to the centre.
 */
#include "toolkit/display/WheelProgress.h"

#include <cmath>
#include <numbers>

WheelProgress::WheelProgress(TexturePtr texture, double value) : texture_(std::move(texture)) {
    setValue(value);
}

void WheelProgress::setValue(double value) {
    value_ = value;
    rim_.clear();
    if (value < 0) return;
    rim_.push_back({0, -1});
    // The corners of the square lie at odd eighths of the turn.
    constexpr Point corners[] = {{1, -1}, {1, 1}, {-1, 1}, {-1, -1}};
    // A value of 0.25 passes 1/8 but not 3/8, so one corner is added before the end point at {1,
    // 0}.
    for (int i = 0; i < 4 && value >= (2 * i + 1) / 8.0; ++i) rim_.push_back(corners[i]);
    if (value >= 1) {
        rim_.push_back({0, -1});
        return;
    }
    double angle = 2 * std::numbers::pi * value;
    // Dividing by the larger coordinate pushes the point from the circle out to the square's edge.
    double x = std::sin(angle), y = -std::cos(angle), reach = std::max(std::abs(x), std::abs(y));
    rim_.push_back({x / reach, y / reach});
}

void WheelProgress::draw(Canvas& canvas) {
    double r = texture_->width() / 2.0;
    auto corner = [r](Point p) { return Canvas::Corner{p.x, p.y, (p.x + 1) * r, (p.y + 1) * r}; };
    for (size_t i = 0; i + 1 < rim_.size(); ++i)
        canvas.drawTriangle(*texture_, corner({0, 0}), corner(rim_[i]), corner(rim_[i + 1]));
}
