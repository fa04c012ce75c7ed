#include "toolkit/gameui/ListPanel.h"

#include <algorithm>
#include <cmath>

#include "toolkit/ui/Node.h"

namespace gameui {

void ListPanel::setElastic(double bound, double ratio, double minVelocity) {
    elasticBound_ = bound;
    elasticRatio_ = ratio;
    minElasticVelocity_ = minVelocity;
}

void ListPanel::setSize(Maybe w, Maybe h) {
    const double before = along({width_, height_});
    UIBase::setSize(w, h);
    if (!container_) return;
    maxVal_ += before - along({width_, height_});
    container_->move(0);
    updateScroll();
}

UIBase& ListPanel::container() {
    if (!container_) {
        auto plain = std::make_shared<Description>();
        plain->relateAnchorx = plain->relateAnchory = -0.5;
        container_ = own<UIBase>(*this, plain, Symbols());
        container_->toNode({}, getRtAgent());
        // After a list was emptied, its touch node is a new one.
        if (touchable_) createTouchListener();
        if (data_->clipAble) addCut();
    }
    return *container_;
}

void ListPanel::moveContainer(double value) {
    if (!container_) return;
    if (axis_ == Axis::x)
        container_->setPosition(-value, {});
    else
        container_->setPosition({}, -value);
    // Drawn on whole pixels: between them, texts blur.
    DisplayNode& node = *container_->getNode();
    node.setPosition(std::round(node.x), std::round(node.y));
}

double ListPanel::scrolled() const {
    return container_ ? -along({container_->getPosition().x, container_->getPosition().y}) : 0;
}

void ListPanel::updateScroll() {
    maxVal_ > 0 || scrolls_ ? registerScroll() : moveContainer(0);
}

void ListPanel::registerScroll() {
    auto settings = std::make_shared<ui::ScrollSettings>();
    settings->axis = axis_;
    settings->rtAgent = &getRtAgent();
    settings->getPosition = [this] { return scrolled(); };
    settings->setPosition = [this](double value) { moveContainer(value); };
    settings->minValue = -minVal_;
    settings->maxValue = std::max(-minVal_, maxVal_ - minVal_); // a short list stays where it is
    // What a list that has become shorter, or a fling that ends here, would leave outside comes back.
    moveContainer(std::clamp(settings->getPosition(), settings->minValue, settings->maxValue));
    settings->friction = 1200;
    settings->maxVelocity = 1000;
    settings->elasticBound = elasticBound_;
    settings->elasticRatio = elasticRatio_;
    settings->minElasticVelocity = minElasticVelocity_;

    ui::getOrRegisterNode(getRtAgent(), *node_)->withShape(ui::Rect(getLocalRect())).catchScroll(settings);
    scrolls_ = true;
}

} // namespace gameui
