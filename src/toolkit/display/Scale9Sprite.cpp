/*
 * Splits a texture area and a target box at two cuts each way and draws the nine cells column by
 * column. Scale9Sprite only keeps the texture, area, cuts and size for drawScale9, which
 * ProgressBar also calls with an end to cut the frame off.
 */
#include "toolkit/display/Scale9Sprite.h"

#include <algorithm>
#include <array>

Box defaultCuts(const Box& area) {
    double w = area.width(), h = area.height();
    return {w / 3, h / 3, w * 2 / 3, h * 2 / 3};
}

void drawScale9(Canvas& canvas, Texture& texture, const Box& area, const Box& cuts, const Box& to,
                double end) {
    std::array u = {area.l, area.l + cuts.l, area.l + cuts.r, area.r};
    std::array v = {area.t, area.t + cuts.t, area.t + cuts.b, area.b};
    // The last column is measured back from the right edge by its width in texels, so only the
    // middle one takes up a change of size.
    std::array x = {to.l, to.l + cuts.l, to.r - (area.width() - cuts.r), to.r};
    std::array y = {to.t, to.t + cuts.t, to.b - (area.height() - cuts.b), to.b};
    for (int column = 0; column < 3 && x[column] < end; ++column) {
        double right = std::min(x[column + 1], end);
        // A column that crosses the end loses texels in proportion: from 10 to 50 with the end at
        // 30, half remain. An empty column gets 1 to avoid dividing by zero.
        double share = x[column + 1] == x[column] ? 1 : (right - x[column]) / (x[column + 1] - x[column]);
        double uRight = u[column] + (u[column + 1] - u[column]) * share;
        for (int row = 0; row < 3; ++row)
            canvas.drawRect(texture, {x[column], y[row], right, y[row + 1]},
                            {u[column], v[row], uRight, v[row + 1]});
    }
}

// The texture is copied, not moved, because the neighbouring arguments still read its size.
Scale9Sprite::Scale9Sprite(TexturePtr texture, Size size, std::optional<Box> cuts)
    : Scale9Sprite(texture, {0, 0, texture->width(), texture->height()}, size, cuts) {}

Scale9Sprite::Scale9Sprite(TexturePtr texture, const Box& area, Size size, std::optional<Box> cuts)
    : texture_(std::move(texture)), area_(area), size_(size) {
    cuts_ = cuts.value_or(defaultCuts(area));
}

void Scale9Sprite::setSize(std::optional<double> w, std::optional<double> h) {
    size_ = {w.value_or(size_.w), h.value_or(size_.h)};
}

void Scale9Sprite::draw(Canvas& canvas) {
    drawScale9(canvas, *texture_, area_, cuts_, box());
}
