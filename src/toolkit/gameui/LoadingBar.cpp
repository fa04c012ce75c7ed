#include "toolkit/gameui/LoadingBar.h"

#include <algorithm>

namespace gameui {

void LoadingBar::toNode(const Selectors& selectors, RtAgent& agent) {
    UIBase::toNode(selectors, agent);
    length_ = width_;
    percent_ = data_->progressPercent.value_or(0.5);
    value_ = length_ * percent_;
    bar_ = addBar("image", value_, length_);
}

void LoadingBar::setValue(double value) {
    value_ = value;
    percent_ = value / length_;
    bar_->setValue(value);
    align();
}

void LoadingBar::setLength(double length) {
    bar_->setLength(length);
    length_ = length;
    percent_ = value_ / length;
    align();
}

void LoadingBar::setPercent(double fraction) {
    setValue(fraction * length_);
    percent_ = fraction;
}

void LoadingBar::setDirection(bool fromLeft) {
    fromLeft_ = fromLeft;
    align();
}

// Filled from the right, the filled part ends at the right end of the bar.
void LoadingBar::align() {
    double empty = fromLeft_ ? 0 : 1 - std::clamp(percent_, 0.0, 1.0);
    bar_->setAnchor(anchorx_ - empty, anchory_);
}

} // namespace gameui
