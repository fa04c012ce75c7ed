#pragma once

#include "toolkit/display/ProgressBar.h"
#include "toolkit/gameui/UIBase.h"

namespace gameui {

// A ball that the finger drags along a bar. It has no events: callers read the value.
class Slider : public UIBase {
public:
    using UIBase::UIBase;
    void toNode(const Selectors& selectors, RtAgent& agent) override;

    void setValue(double value); // nothing while disabled
    double getValue() const { return value_; }
    void setPercent(double fraction);
    double getPercent() const { return percent_; }
    void setLength(double length);
    double getLength() const { return length_; }
    void setBall(double x); // from the centre

    void setEnable();
    void setDisable();

private:
    void showBall(const char* look);
    std::shared_ptr<ProgressBar> bar_;
    NodePtr ballNode_;
    double value_ = 0, length_ = 1, percent_ = 0;
    bool enabled_ = false;
    Listeners listeners_;
};

} // namespace gameui
