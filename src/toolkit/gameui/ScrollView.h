#pragma once

#include <functional>
#include <memory>

#include "toolkit/gameui/UIBase.h"
#include "toolkit/ui/Scroll.h"

class Scale9Sprite;

// For screens that are built in code: a view onto a taller content, with a bar that can be dragged.
namespace gameui {

// Shows which part of a length is visible, and moves it. Nothing to see while all of it is.
class ScrollBar : public UIBase {
public:
    struct Args {
        Size size{16, 256};
        bool vertical = true;
        double held = 20;       // its thickness while it is dragged
        double touchWidth = 64; // how far from its middle line a finger may be, in all
        double length = 1, containerLength = 0.5;
        FileData frame{FileData::Type::sprite, "bar_small_back.png", "res://image/kit.plist"};
        FileData thumb{FileData::Type::sprite, "bar_small.png", "res://image/kit.plist"};
    };
    ScrollBar(UIBase& father, const Args& args);
    void toNode(const Selectors& selectors, RtAgent& agent) override;
    void setSize(Maybe w, Maybe h) override;

    Event<double> evValueChanged; // by a finger

    void setValue(double value = 0);
    double getValue() const { return value_; }
    void setLength(double length = 1);
    double getLength() const { return length_; }
    void setContainerLength(double length = 0.5); // the thumb is as long as its share of the length
    void setContainerRatio(double ratio = 0.1);   // or has a fixed share of the bar
    Maybe getContainerRatio() const { return ratio_; }

private:
    double track() const { return args_.vertical ? height_ : width_; }
    double thumbLength() const;
    double most() const { return ratio_ ? length_ : length_ - containerLength_; }
    void align();
    void dragTo(double along);

    const Args args_;
    double value_ = 0, length_, containerLength_;
    Maybe ratio_;
    bool isHeld_ = false;
    std::shared_ptr<Scale9Sprite> frame_, thumb_;
    Listeners listeners_;
};

// Put what it shows into `container`, whose origin is the view's top left corner.
class ScrollView : public UIBase {
public:
    ScrollView(UIBase& father, Size size);
    void toNode(const Selectors& selectors, RtAgent& agent) override;

    UIBase& container() { return *getChilds().front(); }
    void setContentSize(Maybe width, Maybe height);
    void setScrollBar(Own<ScrollBar> bar); // stands at the right edge
    ScrollBar& scrollBar() { return *bar_; }
    // Changes how the finger moves the content, from the next `setScroll` on.
    void setCustomizedArgs(std::function<void(ui::ScrollSettings&)> change) { change_ = std::move(change); }
    void setScroll(); // a content that is no taller than the view stands still, at its beginning
    double getVal() const { return value_; }
    double getLength() const { return content_.h - height_; }
    void remove() override;

private:
    void moveTo(double value);

    Size content_;
    double value_ = 0;
    Own<ScrollBar> bar_;
    std::function<void(ui::ScrollSettings&)> change_;
    Listeners listeners_;
};

Own<ScrollBar> newScrollBar(RtAgent& agent, UIBase& father, const ScrollBar::Args& args = {});
Own<ScrollView> newScrollView(RtAgent& agent, UIBase& father, Size size);
Own<ScrollView> newScrollViewWithBar(RtAgent& agent, UIBase& father, Size size, ScrollBar::Args bar = {});

} // namespace gameui
