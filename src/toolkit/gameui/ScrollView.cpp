#include "toolkit/gameui/ScrollView.h"

#include <algorithm>

#include "toolkit/display/Scale9Sprite.h"
#include "toolkit/gameui/Symbols.h"
#include "toolkit/ui/Node.h"

namespace gameui {
namespace {

DescriptionPtr placed(Size size, double relatex = -0.5, double relatey = -0.5) {
    auto data = std::make_shared<Description>();
    data->anchorx = data->anchory = -0.5;
    data->relateAnchorx = relatex, data->relateAnchory = relatey;
    data->width = size.w, data->height = size.h;
    return data;
}

DescriptionPtr view(Size size) {
    auto data = std::make_shared<Description>(*placed(size));
    data->childs.push_back(placed({}));
    return data;
}

} // namespace

ScrollBar::ScrollBar(UIBase& father, const Args& args)
    : UIBase(father, placed(args.size), OwnFields()),
      args_(args),
      length_(args.length),
      containerLength_(args.containerLength) {}

void ScrollBar::toNode(const Selectors& selectors, RtAgent& agent) {
    UIBase::toNode(selectors, agent);
    for (auto& [picture, file] : {std::pair(&frame_, &args_.frame), std::pair(&thumb_, &args_.thumb)}) {
        const Area area = areaOf(*file);
        *picture = node_->add<Scale9Sprite>(area.texture, area.texels, Size{width_, height_});
        (*picture)->setAnchor(-0.5, -0.5);
    }
    auto touch = touchNode();
    touch->catchDrag();
    auto hold = [this](bool held) {
        isHeld_ = held;
        align();
    };
    listeners_ += touch->evDragBegin.add([hold](auto&&...) { hold(true); });
    listeners_ += touch->evDragEnd.add([hold](auto&&...) { hold(false); });
    listeners_ += touch->evDragging.add([this](DisplayNode& node, ui::TouchEvent& event) {
        const Point at = node.screenToLocal({event.x, event.y});
        dragTo(args_.vertical ? at.y : at.x);
    });
    align();
}

void ScrollBar::setSize(Maybe w, Maybe h) {
    UIBase::setSize(w, h);
    align();
}

double ScrollBar::thumbLength() const {
    return track() * (ratio_ ? *ratio_ : std::min(1.0, containerLength_ / length_));
}

void ScrollBar::align() {
    if (!thumb_) return;
    setVisible(ratio_ || containerLength_ < length_);
    const double thickness = isHeld_ ? args_.held : args_.vertical ? width_ : height_;
    const double offset = (ratio_ ? track() - thumbLength() : track()) * value_ / length_;
    const double half = args_.touchWidth / 2, middle = (args_.vertical ? width_ : height_) / 2;
    // Along the bar and across it; a thick one stays on its middle line.
    auto put = [&](Scale9Sprite& picture, double from, double length) {
        const double across = middle - thickness / 2;
        args_.vertical ? picture.setPosition(across, from) : picture.setPosition(from, across);
        args_.vertical ? picture.setSize(thickness, length) : picture.setSize(length, thickness);
    };
    put(*frame_, 0, track());
    put(*thumb_, offset, thumbLength());
    touchNode()->withShape(ui::Rect(args_.vertical ? Box{middle - half, 0, middle + half, height_}
                                                   : Box{0, middle - half, width_, middle + half}));
}

void ScrollBar::dragTo(double along) {
    setValue((along - thumbLength() / 2) * length_ / track());
    evValueChanged(value_);
}

void ScrollBar::setValue(double value) {
    value_ = std::clamp(value, 0.0, std::max(0.0, most()));
    align();
}

void ScrollBar::setLength(double length) {
    length_ = length;
    setValue(value_);
}

void ScrollBar::setContainerLength(double length) {
    containerLength_ = length;
    ratio_.reset();
    setValue(value_);
}

void ScrollBar::setContainerRatio(double ratio) {
    ratio_ = ratio;
    align();
}

ScrollView::ScrollView(UIBase& father, Size size) : UIBase(father, view(size), Symbols()), content_(size) {}

void ScrollView::toNode(const Selectors& selectors, RtAgent& agent) {
    UIBase::toNode(selectors, agent);
    addCut();
}

void ScrollView::remove() {
    bar_.reset();
    UIBase::remove();
}

void ScrollView::setContentSize(Maybe width, Maybe height) {
    content_ = {width.value_or(content_.w), height.value_or(content_.h)};
    if (bar_) {
        bar_->setContainerLength(height_);
        bar_->setLength(content_.h);
    }
    setScroll();
}

void ScrollView::setScrollBar(Own<ScrollBar> bar) {
    bar_ = std::move(bar);
    bar_->setPosition(width_ - bar_->getSize().w, 0);
    listeners_ += bar_->evValueChanged.add([this](double value) { moveTo(value); });
    setContentSize({}, {});
}

void ScrollView::moveTo(double value) {
    value_ = value;
    if (bar_) bar_->setValue(value);
    container().setPosition({}, -value);
}

void ScrollView::setScroll() {
    moveTo(std::clamp(value_, 0.0, std::max(0.0, getLength())));
    if (getLength() <= 0) return void(touchNode()->stopCatchScroll().stopCatchDrag());
    auto settings = std::make_shared<ui::ScrollSettings>();
    settings->axis = ui::ScrollSettings::Axis::y;
    settings->rtAgent = &getRtAgent();
    settings->friction = settings->maxVelocity = 4000;
    settings->pinGravity = settings->pinFriction = 5000;
    settings->maxValue = getLength();
    settings->getPosition = [this] { return value_; };
    settings->setPosition = [this](double value) { moveTo(value); };
    if (change_) change_(*settings);
    touchNode()->withShape(ui::Rect(getLocalRect())).catchScroll(settings);
}

Own<ScrollBar> newScrollBar(RtAgent& agent, UIBase& father, const ScrollBar::Args& args) {
    auto bar = own<ScrollBar>(father, args);
    bar->toNode({}, agent);
    return bar;
}

Own<ScrollView> newScrollView(RtAgent& agent, UIBase& father, Size size) {
    auto view = own<ScrollView>(father, size);
    view->toNode({}, agent);
    return view;
}

Own<ScrollView> newScrollViewWithBar(RtAgent& agent, UIBase& father, Size size, ScrollBar::Args bar) {
    auto view = newScrollView(agent, father, size);
    bar.size.h = size.h;
    view->setScrollBar(newScrollBar(agent, *view, bar));
    return view;
}

} // namespace gameui
