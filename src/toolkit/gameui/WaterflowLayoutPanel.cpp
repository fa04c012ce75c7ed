#include "toolkit/gameui/WaterflowLayoutPanel.h"

#include <algorithm>

namespace gameui {

WaterflowLayoutPanel::WaterflowLayoutPanel(UIBase& father, DescriptionPtr data, const Symbols& symbols)
    : ItemPanel(father, std::move(data), symbols) {
    axis_ = data_->scrollDirectionType == 2 ? Axis::x : Axis::y;
}

void WaterflowLayoutPanel::setRowAndLineWidth(double row, double line) {
    rowGap_ = row;
    lineGap_ = line;
}

void WaterflowLayoutPanel::showItems(size_t count, const ItemMaker& maker) {
    clear();
    setRowAndLineWidth(0, 0);
    addItem(maker, static_cast<int>(count));
    createList();
}

void WaterflowLayoutPanel::setContainerPosition1(double value) {
    moveContainer(std::min(value, maxVal_));
}

std::vector<WaterflowLayoutPanel::Line> WaterflowLayoutPanel::wrap(double room, double gap) const {
    std::vector<Line> lines(1);
    double used = 0;
    for (auto& item : items_) {
        used += across(item) + gap;
        if (used > room) {
            lines.emplace_back();
            used = across(item);
        }
        lines.back().items.push_back(&item);
        lines.back().thickness = std::max(lines.back().thickness, along(item.size));
    }
    return lines;
}

void WaterflowLayoutPanel::placeLine(const Line& line, double start, double offset, double gap) const {
    for (const Item* item : line.items) {
        if (axis_ == Axis::y)
            place(*item, offset, start);
        else
            place(*item, start, offset);
        offset += across(*item) + gap;
    }
}

void WaterflowLayoutPanel::createList(int alignment) {
    alignment_ = alignment;
    if (data_->scrollDirectionType == 1) return; // no list scrolls both ways
    bool rows = axis_ == Axis::y;
    double room = rows ? width_ : height_;
    double lineGap = rows ? lineGap_ : rowGap_, itemGap = rows ? rowGap_ : lineGap_;

    double start = 0;
    for (auto& line : wrap(room, lineGap)) {
        double free = room;
        for (size_t i = 0; i < line.items.size(); ++i) free -= across(*line.items[i]) + i * lineGap;
        placeLine(line, start, free * alignment / 2, itemGap);
        start += line.thickness + lineGap;
    }
    minVal_ = 0;
    maxVal_ = start - along({width_, height_});
    updateScroll();
}

} // namespace gameui
