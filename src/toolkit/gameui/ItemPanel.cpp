#include "toolkit/gameui/ItemPanel.h"

#include <algorithm>

#include "host/App.h"
#include "toolkit/ui/Node.h"
#include "toolkit/ui/TouchDispatcher.h"

namespace gameui {

ItemPanel::ItemPanel(UIBase& father, DescriptionPtr data, const Symbols& symbols)
    : ListPanel(father, std::move(data), symbols) {
    if (!data_->isBounceEnabled) setElastic(0, 0, 0);
}

void ItemPanel::clear() {
    items_.clear();
    // The touch node goes with the scrolling; the next container makes a new one.
    auto touch = touchNode();
    if (touch && std::exchange(scrolls_, false)) touch->remove();
    if (container_) kept_ = scrolled();
    container_.reset();
}

void ItemPanel::remove() {
    clear();
    if (father()) return;
    refill_.cancel();
    ListPanel::remove();
}

bool ItemPanel::isMoving() const {
    if (items_.empty()) return false;
    const auto& fingers = the<ui::TouchDispatcher>().touches();
    const auto touch = touchNode();
    return std::ranges::any_of(fingers, [](auto& finger) { return finger != nullptr; }) ||
           (touch && touch->isFlinging());
}

void ItemPanel::whenStill(std::function<void()> refill) {
    refill_.cancel();
    if (!isMoving()) return refill();
    refill_ = getRtAgent().everyFrame([this, refill = std::move(refill)](double, double) {
        if (isMoving()) return;
        refill_.cancel();
        refill();
    });
}

void ItemPanel::make(const ItemMaker& maker, int count) {
    const bool isNew = !container_;
    UIBase& inner = container();
    if (isNew) moveContainer(kept_); // the range that follows brings it back when it has become too short
    for (int i = 0; i < count; ++i) {
        ListItem* item = maker(inner, static_cast<int>(items_.size()) + 1);
        items_.push_back({item->life_, item->getSize()});
    }
}

void ItemPanel::place(const Item& item, double x, double y) {
    if (auto obj = item.obj.lock()) obj->placeAt(x, y);
}

void ItemPanel::setContainerPosition(int index) {
    if (scrolls_) registerScroll(); // a fling would go on from where it was
    double value = maxVal_;
    if (index < static_cast<int>(items_.size())) {
        value = -along({width_, height_});
        for (int i = 0; i <= index; ++i) value += along(items_[i].size);
    }
    moveContainer(std::max(0.0, std::min(value, maxVal_)));
}

void ItemPanel::setScrollMinVal(double value) {
    minVal_ = value;
    registerScroll();
}

void ItemPanel::setScrollMaxVal(double value) {
    maxVal_ = value;
    registerScroll();
}

ListItem* ItemPanel::find(int index) const {
    bool there = index >= 1 && index <= static_cast<int>(items_.size());
    return there ? items_[index - 1].obj.lock().get() : nullptr;
}

void ItemPanel::removeItem(int index) {
    if (index >= 1 && index <= static_cast<int>(items_.size())) items_.erase(items_.begin() + index - 1);
}

} // namespace gameui
