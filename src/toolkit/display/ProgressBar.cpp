/*
 * Turns value / length into a filled width at each draw, so setters only store numbers. That width
 * then cuts a nine-cell frame, a plain rectangle or the left part of a picture, in this order of
 * precedence.
 */
#include "toolkit/display/ProgressBar.h"

#include <algorithm>
#include <stdexcept>

#include "toolkit/core/numbers.h"
#include "toolkit/display/Scale9Sprite.h"

ProgressBar::ProgressBar(double value, double length, Size size) : value_(value), size_(size) {
    setLength(length);
}

ProgressBar::ProgressBar(TexturePtr texture, const Box& texels, double value, double length, Size size)
    : ProgressBar(value, length, size) {
    texture_ = std::move(texture);
    texels_ = texels;
}

void ProgressBar::setLength(double length) {
    // draw divides by the length, so zero is refused here.
    if (epsEqual(length, 0)) throw std::logic_error("length of ProgressBar CANNOT be zero!");
    length_ = length;
}

void ProgressBar::setSize(std::optional<double> w, std::optional<double> h) {
    size_ = {w.value_or(size_.w), h.value_or(size_.h)};
}

void ProgressBar::setScale9(std::optional<Box> cuts) {
    // Passing nothing chooses the default cuts; it doesn't switch the frame off. The bar needs a
    // texture from then on, because draw dereferences it.
    cuts_ = cuts.value_or(defaultCuts(texels_));
}

void ProgressBar::draw(Canvas& canvas) {
    double filled = std::clamp(size_.w * value_ / length_, 0.0, size_.w);
    if (filled <= 0) return;
    Box target = box();
    if (cuts_) {
        // The frame is as long as what it shows, but never shorter than its two ends.
        double ends = texels_.width() - cuts_->width();
        target.r = target.l + std::max(filled, ends);
        return drawScale9(canvas, *texture_, texels_, *cuts_, target, target.l + filled);
    }
    target.r = target.l + filled;
    if (!texture_) return canvas.fillRect(target);
    Box texels = texels_;
    // The texels are cut by the same share as the target, so the picture isn't squeezed: 50 of 200
    // pixels show its left quarter.
    texels.r = texels.l + texels.width() * filled / size_.w;
    canvas.drawRect(*texture_, target, texels);
}
