#pragma once

#include <functional>
#include <vector>

#include "host/DisplayNode.h"
#include "host/Event.h"
#include "host/Own.h"
#include "host/RtAgent.h"
#include "toolkit/gameui/UIBase.h"
#include "toolkit/ui/FreePress.h"

// A row of items without an end: the one in the middle is selected, the others are smaller and darker the
// farther they stand from it. The finger turns it like a wheel, which comes to rest on an item, or taps the
// one that shall come to the middle:
//     wheel_ = own<TestCircleList>(rtAgent, 7, 45, [&](int index) { return makeItem(index); }, Axis::y);
//     wheel_->addScroll(drag, clip);
//     listeners_ += wheel_->evMoveEnd.add([this](int selected) { ... });
class TestCircleList : public Removable {
public:
    enum class Axis { x, y };
    struct Feel { // pixels and seconds
        double maxVelocity = 1500;
        double pinGravity = 6000, pinFriction = 2000; // pull to the farther and to the nearer item
        double friction = 5000;
        double pinLimit = 0.3;            // of a spacing: from here on, the farther item pulls
        double scale = 0.1, bright = 0.1; // lost with each place from the middle
    };
    // Makes the item with that number, from 1 on, and gives its node, which the wheel places around its
    // father's origin. The item stays its maker's.
    using ItemMaker = std::function<NodePtr(int index)>;

    TestCircleList(RtAgent& owner, int amount, double interval, const ItemMaker& make, Axis axis = Axis::x);
    TestCircleList(RtAgent& owner, int amount, double interval, const ItemMaker& make, Axis axis,
                   const Feel& feel);
    void remove() override;

    void addScroll(UIBase& drag, UIBase& clip); // the area that turns it, and the one that shows it
    void setStartPosition(int places);          // from the first item; tells nobody
    int getSelected() const { return current_; }
    bool isMoving() const { return press_.pressed() || settling_.active(); }

    Event<int> evMoveEnd; // at rest, also on the item where it was

private:
    struct Item {
        NodePtr node;
        double id, startId; // the place now and when the finger came; 0 is the middle
    };
    // How it runs out after the finger has left.
    struct Settle {
        double velocity, distance;
        int direction = 0;
        double time = 0;
    };

    double along(const ui::TouchEvent& touch) const;
    int placeOf(const ui::TouchEvent& touch) const; // 0: the middle
    void down(const ui::TouchEvent& touch);
    void drag(const ui::TouchEvent& touch);
    void release();
    void turn(int places);                         // what stands so far from the middle comes there
    bool settle(Settle& state, double step) const; // true: at rest
    void move(double places);
    void layOut(const Item& item) const;

    RtAgent agent_;
    const double interval_;
    const Axis axis_;
    const Feel feel_;
    std::vector<Item> items_;
    int current_ = 1, farthestPlace_ = 0; // that a tap reaches
    std::weak_ptr<DisplayNode> drag_;
    ui::FreePress press_;
    double start_ = 0, last_ = 0, lastTime_ = 0, velocity_ = 0, distance_ = 0;
    double farthest_ = 0; // that the finger has been from where it came down
    Timer settling_;
};
