#include "toolkit/gameui/BarView.h"

#include <algorithm>

#include "toolkit/display/ProgressBar.h"
#include "toolkit/display/Rect.h"

namespace gameui {
namespace {

DescriptionPtr sized(Size size) {
    auto data = std::make_shared<Description>();
    data->width = size.w, data->height = size.h;
    return data;
}

} // namespace

BarView::BarView(UIBase& father, const Look& look)
    : UIBase(father, sized(look.size), OwnFields()), look_(look) {}

void BarView::toNode(const Selectors& selectors, RtAgent& agent) {
    UIBase::toNode(selectors, agent);
    if (look_.colorContainer) node_->add<Rect>(Size{width_ + 2, height_ + 2})->color = *look_.colorContainer;
    if (look_.bar.type == FileData::Type::none) {
        bar_ = node_->add<ProgressBar>(value_, length_, Size{width_, height_});
    } else {
        const Area area = areaOf(look_.bar);
        bar_ = node_->add<ProgressBar>(area.texture, area.texels, value_, length_, Size{width_, height_});
    }
    bar_->color = getColor();
}

Color BarView::getColor() const {
    const double x = std::clamp(value_ / length_, 0.0, 1.0);
    const Color &a = look_.colorMin, &b = look_.colorMax;
    return {a.r + (b.r - a.r) * x, a.g + (b.g - a.g) * x, a.b + (b.b - a.b) * x, a.a + (b.a - a.a) * x};
}

void BarView::setValue(double value) {
    value_ = value;
    bar_->setValue(value);
    bar_->color = getColor();
}

void BarView::setLength(double length) {
    bar_->setLength(length); // refuses 0
    length_ = length;
    bar_->color = getColor();
}

void SimpleDialog::addSelector(ControlEvent& selector, const std::string& event) {
    Event<>& told = events[event];
    listeners_ += selector.add([&told](const Touched&) { told(); });
}

void SimpleDialog::start() {
    if (auto widget = widget_.lock()) widget->show();
}

void SimpleDialog::close() {
    if (auto widget = widget_.lock()) widget->hide();
    listeners_.clear();
    events.clear();
}

} // namespace gameui
