#pragma once

#include <functional>
#include <memory>

#include "toolkit/gameui/Symbols.h"
#include "toolkit/gameui/UIBase.h"
#include "toolkit/ui/Scroll.h"

namespace gameui {

// What a list places. The list never removes it: who made it does, and tells the list by `removeItem`.
class ListItem {
public:
    ListItem() = default;
    ListItem(const ListItem&) = delete;
    ListItem& operator=(const ListItem&) = delete;
    virtual ~ListItem() = default;
    virtual Size getSize() const = 0;
    virtual void setPosition(double x, double y) = 0;

private:
    friend class ItemPanel;
    std::shared_ptr<ListItem> life_{this, [](ListItem*) {}}; // holds nothing: tells lists that it is there
};

// What all lists share: their items stand in an inner container, which the finger moves within a range.
class ListPanel : public UIBase {
public:
    using UIBase::UIBase;
    void toNode(const Selectors& selectors, RtAgent& agent) override;

    void setElastic(double bound, double ratio, double minVelocity); // for later registrations
    double getScrollMaxVal() const { return maxVal_; }

protected:
    using Axis = ui::ScrollSettings::Axis;
    UIBase& container(); // made when missing
    void registerScroll();
    void moveContainer(double value);
    double along(Size size) const { return axis_ == Axis::x ? size.w : size.h; }
    virtual Box panelRect() const;

    Axis axis_ = Axis::y;
    double minVal_ = 0, maxVal_ = 0;
    double elasticBound_ = 300, elasticRatio_ = 100, minElasticVelocity_ = 50;
    Own<UIBase> container_;
};

} // namespace gameui
