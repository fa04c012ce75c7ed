#include "toolkit/gameui/Button.h"

#include <algorithm>

#include "toolkit/ui/Node.h"

namespace gameui {
namespace {

const FileData* pictureOf(const Description& data, std::string_view key) {
    auto pss = std::ranges::find(data.pssData, key, &std::pair<std::string, PssData>::first);
    return pss == data.pssData.end() ? nullptr : &pss->second.file;
}

} // namespace

void Button::toNode(const Selectors& selectors, RtAgent& agent) {
    UIBase::toNode(selectors, agent);
    if (!name().empty()) selectors.add(name() + "_evTapped", evTapped);

    const FileData *normal = pictureOf(*data_, "normal"), *pressed = pictureOf(*data_, "pressed");
    if (normal && (!pressed || *normal == *pressed)) setSelectedBrightness();
    if (!normal && !pressed) setSelectedBrightness(1.25); // what stands in it shines
    if (touchable_) {
        auto touch = touchNode();
        listeners_ += touch->evTouchDown.add([this](auto&&...) { press(); });
        listeners_ += touch->evTapped.add([this](DisplayNode&, const ui::Tap& tap) {
            if (enabled_)
                (*evTapped)({*this, &tap});
            else
                evDisabledTouch();
        });
        listeners_ += touch->evTouchUp.add([this](auto&&...) { release(); });
    }
    setEnabled(enabled_);
}

// A look without a picture of its own is that of the normal one.
void Button::showLook(const char* look, double scale, double brightness) {
    if (!getPss(look)) look = "normal";
    for (const char* each : {"normal", "pressed", "disabled"})
        if (NodePtr pss = getPss(each)) pss->setVisible(std::string_view(each) == look);
    if (downScale_) node_->setScale(scalex_ * scale, scaley_ * scale);
    if (downBrightness_) node_->setBrightness(brightness);
}

void Button::setNormal() {
    if (enabled_ && node_) showLook("normal");
}

void Button::setSelected() {
    if (enabled_ && node_) showLook("pressed", downScale_.value_or(1), downBrightness_.value_or(1));
}

void Button::setEnabled(bool enabled) {
    enabled_ = enabled;
    if (!node_) return;
    showLook(enabled ? "normal" : "disabled");
    if (NodePtr text = getPss("text")) text->setBrightness(enabled ? 1 : 0.6);
    if (!disabledColor_) return;
    Color color = enabled ? Color() : *disabledColor_;
    node_->color = {color.r, color.g, color.b, node_->color.a};
}

void Button::setHoldingOn(double time, double interval) {
    setHoldingOff();
    holdingTime_ = time;
    holdingInterval_ = interval;
}

void Button::setHoldingOff() {
    holdingTime_.reset();
    ticker_.cancel();
    hold_ = {};
}

void Button::press() {
    setSelected();
    if (!holdingTime_) return;
    hold_ = {};
    ticker_.cancel();
    ticker_ = rta_->everyFrame([this](double, double step) { tick(step); });
}

void Button::tick(double step) {
    hold_.elapsed += step;
    if (!hold_.begun && hold_.elapsed >= *holdingTime_) {
        hold_.begun = true;
        hold_.beganAt = hold_.elapsed;
        evHoldBegin();
    }
    if (!hold_.begun) return; // a listener may have switched the hold off
    if (holdingInterval_ <= 0) {
        evHolding(hold_.elapsed - hold_.beganAt, step);
    } else if (hold_.waited >= holdingInterval_) {
        hold_.waited -= holdingInterval_;
        evHolding(hold_.elapsed - hold_.beganAt, holdingInterval_);
    } else {
        hold_.waited += step;
    }
}

void Button::release() {
    setNormal();
    ticker_.cancel();
    bool held = hold_.begun;
    hold_ = {};
    if (held) evHoldEnd();
}

void Button::remove() {
    setHoldingOff();
    evHoldBegin.clear();
    evHolding.clear();
    evHoldEnd.clear();
    UIBase::remove();
}

} // namespace gameui
