#pragma once

#include "toolkit/gameui/ItemPanel.h"

namespace gameui {

// A list in one line, downward or to the right.
class ListViewPanel2 : public ItemPanel {
public:
    ListViewPanel2(UIBase& father, DescriptionPtr data, const Symbols& symbols);

    void createList(const ItemMaker& maker, int count); // after those that are there
    void refresh();                                     // places all items anew
    void setItemMargin(double gap) { itemMargin_ = gap; }
    Size getListItemWidthorHeight() const; // what the items leave free

private:
    double length() const; // of all items, each with its gap
    double across(const Item& item) const;
    void placeFrom(size_t first);

    double itemMargin_;
};

} // namespace gameui
