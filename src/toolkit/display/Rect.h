#pragma once

#include "host/Pictures.h"

// A plain rectangle in the node's colour, filled or as an outline.
class Rect : public Picture {
public:
    explicit Rect(Size size, bool solid = true) : size_(size), solid_(solid) {}

    void resize(double w, double h) { size_ = {w, h}; }
    Size getSize() const override { return size_; }
    void draw(Canvas& canvas) override { solid_ ? canvas.fillRect(box()) : canvas.outlineRect(box()); }

private:
    Size size_;
    bool solid_;
};
