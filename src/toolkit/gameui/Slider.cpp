#include "toolkit/gameui/Slider.h"

#include <algorithm>

#include "toolkit/ui/Node.h"

namespace gameui {

void Slider::toNode(const Selectors& selectors, RtAgent& agent) {
    UIBase::toNode(selectors, agent);
    enabled_ = data_->touchEnable;
    length_ = width_;
    bar_ = addBar("progressBar", 0, length_);

    ballNode_ = node_->add<DisplayNode>();
    auto touch = ui::getOrRegisterNode(agent, *ballNode_);
    touch->withShape(ui::Rect::newWithSize(width_, height_)).catchDrag();
    listeners_ += touch->evDragBegin.add([this](auto&&...) {
        if (enabled_) showBall("ballPressed");
    });
    listeners_ += touch->evDragging.add([this](DisplayNode& node, ui::TouchEvent& event) {
        if (enabled_) setBall(node.screenToLocal({event.x, event.y}).x);
    });
    listeners_ += touch->evDragEnd.add([this](auto&&...) {
        if (enabled_) showBall("ballNormal");
    });
    showBall("ballNormal");
    setBall(data_->percent.value_or(0) / 100 * width_ - width_ / 2);
}

void Slider::showBall(const char* look) {
    hideAllPss();
    showPss(look);
}

void Slider::setBall(double x) {
    x = std::clamp(x, -width_ / 2, width_ / 2);
    for (const char* ball : {"ballNormal", "ballPressed", "ballDisabled"})
        if (NodePtr pss = getPss(ball)) pss->x = x;
    percent_ = (x + width_ / 2) / width_;
    value_ = length_ * percent_;
    bar_->setValue(value_);
}

void Slider::setValue(double value) {
    if (enabled_) setBall(width_ / length_ * std::clamp(value, 0.0, length_) - width_ / 2);
}

void Slider::setPercent(double fraction) {
    percent_ = std::clamp(fraction, 0.0, 1.0);
    setValue(length_ * percent_);
}

void Slider::setLength(double length) {
    bar_->setLength(length);
    length_ = length;
    setBall(value_ / length * width_ - width_ / 2);
}

void Slider::setEnable() {
    enabled_ = true;
    showBall("ballNormal");
}

void Slider::setDisable() {
    enabled_ = false;
    showBall("ballDisabled");
}

} // namespace gameui
