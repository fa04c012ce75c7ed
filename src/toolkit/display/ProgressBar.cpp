#include "toolkit/display/ProgressBar.h"

#include <algorithm>
#include <stdexcept>

#include "toolkit/core/numbers.h"

ProgressBar::ProgressBar(double value, double length, Size size) : value_(value), size_(size) {
    setLength(length);
}

ProgressBar::ProgressBar(TexturePtr texture, const Box& texels, double value, double length, Size size)
    : ProgressBar(value, length, size) {
    texture_ = std::move(texture);
    texels_ = texels;
}

void ProgressBar::setLength(double length) {
    if (epsEqual(length, 0)) throw std::logic_error("length of ProgressBar CANNOT be zero!");
    length_ = length;
}

void ProgressBar::setSize(std::optional<double> w, std::optional<double> h) {
    size_ = {w.value_or(size_.w), h.value_or(size_.h)};
}

void ProgressBar::draw(Canvas& canvas) {
    double filled = std::clamp(size_.w * value_ / length_, 0.0, size_.w);
    if (filled <= 0) return;
    Box target = box();
    target.r = target.l + filled;
    if (!texture_) {
        canvas.fillRect(target);
        return;
    }
    Box texels = texels_;
    texels.r = texels.l + texels.width() * filled / size_.w;
    canvas.drawRect(*texture_, target, texels);
}
