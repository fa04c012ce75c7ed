#pragma once

#include "host/Pictures.h"

// A bar filled from the left in proportion to a value: plain, or the left part of a picture.
class ProgressBar : public Picture {
public:
    ProgressBar(double value, double length, Size size);
    ProgressBar(TexturePtr texture, const Box& texels, double value, double length, Size size);

    void setValue(double value = 0) { value_ = value; }
    double getValue() const { return value_; }
    void setLength(double length = 1);       // 0 throws
    void setScale9(std::optional<Box> cuts); // the picture grows like a frame, and is cut where the bar ends
    void setSize(std::optional<double> w, std::optional<double> h);
    Size getSize() const override { return size_; }
    void draw(Canvas& canvas) override;

private:
    TexturePtr texture_;
    Box texels_;
    std::optional<Box> cuts_;
    double value_ = 0, length_ = 1;
    Size size_;
};
