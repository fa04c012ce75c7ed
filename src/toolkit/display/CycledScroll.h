#pragma once

#include "host/Pictures.h"

// A window onto an endless pattern: one texel a pixel, starting at the texture coordinate.
class CycledScroll : public Picture {
public:
    CycledScroll(TexturePtr texture, Size size, Point origin = {});

    void setTextureCoord(double x, double y) { origin_ = {x, y}; }
    Point getTextureCoord() const { return origin_; }
    Size getSize() const override { return size_; }
    void draw(Canvas& canvas) override;

private:
    TexturePtr texture_;
    Size size_;
    Point origin_;
};
