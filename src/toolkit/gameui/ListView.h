#pragma once

#include <functional>
#include <limits>
#include <vector>

#include "toolkit/gameui/UIBase.h"

namespace gameui {

// A grid of items, of which the player taps one or chooses several. Whoever makes it keeps it.
//     Own<ListView> cups = own<ListView>(agent, father);
//     cups->createList(5, 3, 2, 0, makeCup);
//     cups->setItemPosition(600, 400);
//     cups->setMultiChoose({}, 2);
class ListView : public UIBase {
public:
    ListView(RtAgent& agent, UIBase& father);
    void remove() override;

    using ItemMaker = std::function<Own<UIBase>(ListView& list, int index, int row, int line)>;
    // Fills the grid row by row, in place of what stood there. The first `reserve` items are extra ones,
    // whose numbers end at 0.
    void createList(int count, int columns, int rows, int reserve, const ItemMaker& maker);
    void setItemPosition(double width, double height); // each in the middle of its cell
    void removeItems();

    // For the items that the filter accepts; without one, for all.
    using Filter = std::function<bool(UIBase& item)>;
    void setSingleChoose(const Filter& filter = {});
    // Switches are chosen while they are on; everything else changes with each tap. At the limit only what is
    // chosen can be tapped.
    void setMultiChoose(const Filter& filter = {}, size_t limit = std::numeric_limits<size_t>::max());
    void catchItemHold(const Filter& filter = {});
    void confirmMultiChoose() { evConfirmChoose(chosen()); }
    void clearChoose();
    std::vector<UIBase*> chosen() const;

    Event<UIBase&> evItemClicked, evItemSelected, evClearSelected, evItemHolded;
    Event<const std::vector<UIBase*>&> evConfirmChoose;
    Event<> evAllCleared;

private:
    struct Item {
        Own<UIBase> widget;
        bool chosen = false;
        bool shut = false; // by the limit
    };
    void each(const Filter& filter, const std::function<void(Item& item)>& visit);
    void choose(Item& item, bool on);
    void keepLimit();

    std::vector<Item> items_;
    int columns_ = 1, rows_ = 1;
    size_t limit_ = 0;
    Listeners listeners_;
};

} // namespace gameui
