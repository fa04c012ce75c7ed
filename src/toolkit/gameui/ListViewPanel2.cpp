#include "toolkit/gameui/ListViewPanel2.h"

namespace gameui {

ListViewPanel2::ListViewPanel2(UIBase& father, DescriptionPtr data, const Symbols& symbols)
    : ItemPanel(father, std::move(data), symbols), itemMargin_(data_->itemMargin) {
    axis_ = data_->directionType ? Axis::y : Axis::x;
}

double ListViewPanel2::length() const {
    double sum = 0;
    for (auto& item : items_) sum += along(item.size) + itemMargin_;
    return sum;
}

Size ListViewPanel2::getListItemWidthorHeight() const {
    return axis_ == Axis::y ? Size{width_, height_ - length()} : Size{width_ - length(), height_};
}

void ListViewPanel2::createList(const ItemMaker& maker, int count) {
    size_t first = items_.size();
    double offset = length();
    make(maker, count);
    placeFrom(first, offset);
    minVal_ = 0;
    maxVal_ = length() - itemMargin_ - along({width_, height_});
    updateScroll();
}

void ListViewPanel2::refresh() {
    placeFrom(0, 0);
    maxVal_ = length() - along({width_, height_});
    registerScroll();
}

void ListViewPanel2::placeFrom(size_t first, double offset) {
    for (size_t i = first; i < items_.size(); ++i) {
        auto [w, h] = items_[i].size;
        if (axis_ == Axis::y) {
            const double across[] = {0, (width_ - w) / 2, width_ - w};
            place(items_[i], across[data_->horizontalType], offset);
        } else {
            const double across[] = {0, (h - height_) / 2, h};
            place(items_[i], offset, across[data_->verticalType]);
        }
        offset += along(items_[i].size) + itemMargin_;
    }
}

} // namespace gameui
