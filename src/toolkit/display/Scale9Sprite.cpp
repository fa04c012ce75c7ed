#include "toolkit/display/Scale9Sprite.h"

#include <array>

Scale9Sprite::Scale9Sprite(TexturePtr texture, Size size, std::optional<Box> cuts)
    : Scale9Sprite(texture, {0, 0, double(texture->width()), double(texture->height())}, size, cuts) {}

Scale9Sprite::Scale9Sprite(TexturePtr texture, const Box& area, Size size, std::optional<Box> cuts)
    : texture_(std::move(texture)), area_(area), size_(size) {
    double w = area.width(), h = area.height();
    cuts_ = cuts.value_or(Box{w / 3, h / 3, w * 2 / 3, h * 2 / 3});
}

void Scale9Sprite::setSize(std::optional<double> w, std::optional<double> h) {
    size_ = {w.value_or(size_.w), h.value_or(size_.h)};
}

void Scale9Sprite::draw(Canvas& canvas) {
    Box to = box();
    double w = area_.width(), h = area_.height();
    std::array u = {area_.l, area_.l + cuts_.l, area_.l + cuts_.r, area_.r};
    std::array v = {area_.t, area_.t + cuts_.t, area_.t + cuts_.b, area_.b};
    std::array x = {to.l, to.l + cuts_.l, to.r - (w - cuts_.r), to.r};
    std::array y = {to.t, to.t + cuts_.t, to.b - (h - cuts_.b), to.b};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            canvas.drawRect(*texture_, {x[column], y[row], x[column + 1], y[row + 1]},
                            {u[column], v[row], u[column + 1], v[row + 1]});
}
