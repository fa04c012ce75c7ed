#pragma once

#include <vector>

#include "toolkit/gameui/ListPanel.h"

namespace gameui {

// A list whose items the game makes at run time. `remove` empties it, and it can be filled again.
class ItemPanel : public ListPanel {
public:
    // Builds the item with that number (from 1) in the container.
    using ItemMaker = std::function<ListItem&(UIBase& container, int index)>;
    struct Item {
        std::weak_ptr<ListItem> obj;
        double itemWidth = 0, itemHeight = 0; // as it was made
    };

    ItemPanel(UIBase& father, DescriptionPtr data, const Symbols& symbols);
    void remove() override;

    // Shows the item at the far edge, or the start or the end of the list.
    void setContainerPosition(int index);
    void setScrollMinVal(double value);
    void setScrollMaxVal(double value);

    const std::vector<Item>& getItems() const { return items_; }
    ListItem* find(int index) const;
    void removeItem(int index); // the others move up with the next `refresh`

protected:
    void make(const ItemMaker& maker, int count);
    static void place(const Item& item, double x, double y);

    std::vector<Item> items_;
};

} // namespace gameui
