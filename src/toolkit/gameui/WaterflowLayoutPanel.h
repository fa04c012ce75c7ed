#pragma once

#include "toolkit/gameui/ItemPanel.h"

namespace gameui {

// Items that wrap into rows (or columns) like text.
class WaterflowLayoutPanel : public ItemPanel {
public:
    WaterflowLayoutPanel(UIBase& father, DescriptionPtr data, const Symbols& symbols);

    void setRowAndLineWidth(double row = 10, double line = 10);             // the gaps; before createList
    void addItem(const ItemMaker& maker, int count) { make(maker, count); } // placed by createList or refresh
    void createList(int alignment = 0);                                     // 0 start, 1 centre, 2 end
    void refresh() { createList(alignment_); }
    void showItems(size_t count, const ItemMaker& maker); // these alone, without gaps
    void setContainerPosition1(double value);

private:
    // A row, or a column. `across` is the way in which its items follow each other.
    struct Line {
        std::vector<const Item*> items;
        double thickness = 0;
    };
    double across(const Item& item) const { return axis_ == Axis::y ? item.size.w : item.size.h; }
    std::vector<Line> wrap(double room, double gap) const;
    void placeLine(const Line& line, double start, double offset, double gap) const;

    double rowGap_ = 10, lineGap_ = 10;
    int alignment_ = 0;
};

} // namespace gameui
