#pragma once

#include "toolkit/display/ProgressBar.h"
#include "toolkit/gameui/UIBase.h"

namespace gameui {

// A bar that fills. Its value runs to its length (at first the widget's width); percent is a fraction.
class LoadingBar : public UIBase {
public:
    using UIBase::UIBase;
    void toNode(const Selectors& selectors, RtAgent& agent) override;

    void setValue(double value);
    double getValue() const { return value_; }
    void setLength(double length);
    double getLength() const { return length_; }
    void setPercent(double fraction);
    double getPercent() const { return percent_; }
    void setDirection(bool fromLeft);

private:
    void align();
    std::shared_ptr<ProgressBar> bar_;
    double value_ = 0, length_ = 1, percent_ = 0;
    bool fromLeft_ = true;
};

} // namespace gameui
