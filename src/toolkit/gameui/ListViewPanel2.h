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
    void setWidthOrHeight(Maybe width, Maybe height) { setSize(width, height); }
    Size getListItemWidthorHeight() const; // what the items leave free

private:
    double length() const; // of all items, each with its gap
    void placeFrom(size_t first, double offset);

    double itemMargin_;
};

} // namespace gameui
