#pragma once

#include <functional>
#include <memory>

#include "toolkit/gameui/Symbols.h"
#include "toolkit/gameui/UIBase.h"
#include "toolkit/ui/Scroll.h"

namespace gameui {

// What all lists share: their items stand in an inner container, which the finger moves within a range.
class ListPanel : public UIBase {
public:
    using UIBase::UIBase;

    void setSize(Maybe w, Maybe h) override;                         // the items come along
    void setElastic(double bound, double ratio, double minVelocity); // for later registrations
    double getScrollMaxVal() const { return maxVal_; }
    double scrolled() const; // how far the container has moved

protected:
    using Axis = ui::ScrollSettings::Axis;

    UIBase& container(); // made when missing
    void registerScroll();
    void updateScroll(); // for a range that has changed: only lists longer than their panel scroll
    void moveContainer(double value);
    double along(Size size) const { return axis_ == Axis::x ? size.w : size.h; }

    Axis axis_ = Axis::y;
    double minVal_ = 0, maxVal_ = 0; // the range is [-minVal, maxVal - minVal]
    Own<UIBase> container_;
    bool scrolls_ = false;

private:
    double elasticBound_ = 300, elasticRatio_ = 100, minElasticVelocity_ = 50;
};

} // namespace gameui
