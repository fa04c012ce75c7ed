#include "toolkit/gameui/ListView.h"

#include <algorithm>

#include "toolkit/core/algorithm.h"
#include "toolkit/gameui/Button.h"
#include "toolkit/gameui/Toggle.h"
#include "toolkit/ui/Node.h"

namespace gameui {
namespace {

bool enabled(UIBase& item) {
    if (auto* toggle = dynamic_cast<Toggle*>(&item)) return toggle->enabled();
    if (auto* button = dynamic_cast<Button*>(&item)) return button->enabled();
    return !item.touchNode()->disabled();
}

void setEnabled(UIBase& item, bool on) {
    if (auto* toggle = dynamic_cast<Toggle*>(&item))
        toggle->setEnabled(on);
    else if (auto* button = dynamic_cast<Button*>(&item))
        button->setEnabled(on);
    else
        on ? item.touchNode()->enable() : item.touchNode()->disable();
}

Listener onTap(UIBase& item, std::function<void()> tapped) {
    item.createTouchListener();
    return item.touchNode()->evTapped.add([&item, tapped = std::move(tapped)](auto&&...) {
        if (enabled(item)) tapped();
    });
}

} // namespace

ListView::ListView(RtAgent& agent, UIBase& father)
    : UIBase(father, std::make_shared<Description>(), Symbols()) {
    UIBase::toNode({}, agent);
}

void ListView::remove() {
    removeItems();
    UIBase::remove();
}

void ListView::createList(int count, int columns, int rows, int reserve, const ItemMaker& maker) {
    removeItems();
    columns_ = columns, rows_ = rows;
    for (int i = 1; i <= std::min(count + reserve, columns * rows); ++i) {
        auto [row, line] = rowline(i, columns);
        items_.push_back({maker(*this, i - reserve, row, line)});
    }
}

void ListView::setItemPosition(double width, double height) {
    int number = 0;
    for (Item& item : items_) {
        auto [row, line] = rowline(++number, columns_);
        item.widget->setPosition((line - 0.5) * width / columns_, (row - 0.5) * height / rows_);
    }
}

void ListView::removeItems() {
    listeners_.clear();
    items_.clear();
}

void ListView::each(const Filter& filter, const std::function<void(Item&)>& visit) {
    for (Item& item : items_)
        if (!filter || filter(*item.widget)) visit(item);
}

void ListView::setSingleChoose(const Filter& filter) {
    each(filter, [this](Item& item) {
        listeners_ += onTap(*item.widget, [this, &item] { evItemClicked(*item.widget); });
    });
}

void ListView::setMultiChoose(const Filter& filter, size_t limit) {
    limit_ = limit;
    each(filter, [this](Item& item) {
        if (auto* toggle = dynamic_cast<Toggle*>(item.widget.get())) {
            item.chosen = toggle->checkedState();
            listeners_ += toggle->evOn->add([this, &item](const Touched&) { choose(item, true); });
            listeners_ += toggle->evOff->add([this, &item](const Touched&) { choose(item, false); });
        } else {
            listeners_ += onTap(*item.widget, [this, &item] { choose(item, !item.chosen); });
        }
    });
    keepLimit();
}

void ListView::catchItemHold(const Filter& filter) {
    each(filter, [this](Item& item) {
        item.widget->createTouchListener();
        ui::Node& touch = item.widget->touchNode()->catchHold();
        listeners_ += touch.evHolded.add([this, &item](auto&&...) { evItemHolded(*item.widget); });
    });
}

void ListView::choose(Item& item, bool on) {
    item.chosen = on;
    keepLimit();
    (on ? evItemSelected : evClearSelected)(*item.widget);
}

void ListView::keepLimit() {
    bool full = chosen().size() >= limit_;
    for (Item& item : items_) {
        if (item.shut == (full && !item.chosen) || (!item.shut && !enabled(*item.widget))) continue;
        item.shut = !item.shut;
        setEnabled(*item.widget, !item.shut);
    }
}

std::vector<UIBase*> ListView::chosen() const {
    std::vector<UIBase*> all;
    for (const Item& item : items_)
        if (item.chosen) all.push_back(item.widget.get());
    return all;
}

void ListView::clearChoose() {
    for (Item& item : items_) {
        auto* toggle = dynamic_cast<Toggle*>(item.widget.get());
        if (std::exchange(item.chosen, false) && toggle) toggle->setState(false);
    }
    keepLimit();
    evAllCleared();
}

} // namespace gameui
