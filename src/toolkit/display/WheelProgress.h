#pragma once

#include <vector>

#include "host/Pictures.h"

// A square picture uncovered clockwise from the top: 0 nothing, 1 all of it. It lies in the square from -1 to
// 1; scale the node to the radius in pixels.
class WheelProgress : public Picture {
public:
    explicit WheelProgress(TexturePtr texture, double value = 1);

    void setValue(double value);
    double getValue() const { return value_; }
    Size getSize() const override { return {2, 2}; }
    void draw(Canvas& canvas) override;

private:
    TexturePtr texture_;
    double value_ = 1;
    std::vector<Point> rim_; // with the centre, the corners of the uncovered fan
};
