#include "shell/TestCircleList.h"

#include <algorithm>
#include <cmath>

#include "shell/publicFuncs.h"
#include "toolkit/effects/transition.h"

namespace {

constexpr double longest = 2; // seconds: some flicks would balance between two items for ever
constexpr double turnTime = 0.3;
constexpr double slip = 13; // pixels that are no drag yet

int signOf(double value) {
    return (value > 0) - (value < 0);
}

} // namespace

TestCircleList::TestCircleList(RtAgent& owner, int amount, double interval, const ItemMaker& make, Axis axis)
    : TestCircleList(owner, amount, interval, make, axis, Feel{}) {}

TestCircleList::TestCircleList(RtAgent& owner, int amount, double interval, const ItemMaker& make, Axis axis,
                               const Feel& feel)
    : agent_(owner, "circle list"), interval_(interval), axis_(axis), feel_(feel) {
    for (int i = 0; i < amount; ++i) {
        const double id = i <= amount / 2 ? i : i - amount;
        items_.push_back({make(i + 1), id, id});
        layOut(items_.back());
    }
}

void TestCircleList::remove() {
    press_ = {};
    agent_.remove();
    evMoveEnd.clear();
}

void TestCircleList::addScroll(UIBase& drag, UIBase& clip) {
    publicFuncs::addCut(clip);
    drag_ = drag.getNode();
    ui::TouchNodePtr touch = ui::getOrRegisterNode(agent_, *drag.getNode());
    const Box area = drag.getLocalRect();
    touch->withShape(ui::Rect(area));
    farthestPlace_ =
        static_cast<int>((axis_ == Axis::x ? area.r - area.l : std::abs(area.b - area.t)) / 2 / interval_);
    press_ = ui::FreePress(*touch, {.down = [this](auto& finger) { down(finger); },
                                    .move = [this](auto& finger) { this->drag(finger); },
                                    .up =
                                        [this](auto& finger) {
                                            this->drag(finger);
                                            const int places =
                                                farthest_ > slip || finger.cancelled() ? 0 : placeOf(finger);
                                            places ? turn(places) : release();
                                        }});
}

void TestCircleList::setStartPosition(int places) {
    const int amount = static_cast<int>(items_.size());
    for (int i = 0; i < amount; ++i) items_[i].startId = i <= amount / 2 ? i : i - amount;
    move(-places);
}

double TestCircleList::along(const ui::TouchEvent& touch) const {
    auto node = drag_.lock();
    const Point at = node ? node->screenToLocal({touch.x, touch.y}) : Point{};
    return axis_ == Axis::x ? at.x : at.y;
}

void TestCircleList::down(const ui::TouchEvent& touch) {
    if (settling_.active()) return press_.cancel(); // it first comes to rest
    start_ = last_ = along(touch);
    lastTime_ = touch.time;
    velocity_ = distance_ = farthest_ = 0;
    for (Item& item : items_) item.startId = item.id;
}

void TestCircleList::drag(const ui::TouchEvent& touch) {
    const double at = along(touch);
    distance_ = at - start_;
    farthest_ = std::max(farthest_, std::abs(distance_));
    move(distance_ / interval_);
    if (touch.time <= lastTime_) return;
    velocity_ = 0.5 * velocity_ + (at - last_) / (touch.time - lastTime_);
    last_ = at;
    lastTime_ = touch.time;
}

int TestCircleList::placeOf(const ui::TouchEvent& touch) const {
    const Point at = items_.front().node->parent()->screenToLocal({touch.x, touch.y});
    const auto place = static_cast<int>(std::lround((axis_ == Axis::x ? at.x : at.y) / interval_));
    return std::clamp(place, -farthestPlace_, farthestPlace_);
}

void TestCircleList::turn(int places) {
    settling_ = transition::change(
        agent_, turnTime, distance_ / interval_, -places, [this](double moved) { move(moved); },
        [this] {
            settling_.cancel();
            evMoveEnd(current_);
        });
}

void TestCircleList::release() {
    settling_ = agent_.everyFrame([this, state = Settle{velocity_, distance_}](double, double step) mutable {
        const bool rests = settle(state, step);
        move(state.distance / interval_);
        if (!rests) return;
        settling_.cancel();
        evMoveEnd(current_);
    });
}

// The friction always works against the first direction, so the wheel turns back in the end, and rests on the
// first item that it passes then.
bool TestCircleList::settle(Settle& state, double step) const {
    auto& [v, distance, direction, time] = state;
    const double before = distance;
    v = std::clamp(v, -feel_.maxVelocity, feel_.maxVelocity);
    distance += step * v;
    if (time == 0) direction = signOf(v);
    time += step;

    const double places = distance / interval_;
    const bool farther = std::abs(places) - std::floor(std::abs(places)) >= feel_.pinLimit;
    const double pin =
        signOf(places) * (farther ? std::ceil(std::abs(places)) : std::floor(std::abs(places))) * interval_;
    v += step * signOf(distance) * (farther ? feel_.pinGravity : -feel_.pinFriction);
    const bool passed = signOf(before - pin) != signOf(distance - pin);
    if (passed && signOf(v) != direction) {
        distance = pin;
        return true;
    }
    if (time > longest) {
        distance = std::round(places) * interval_;
        return true;
    }
    v += step * (direction < 0 ? feel_.friction : -feel_.friction);
    return false;
}

void TestCircleList::move(double places) {
    const int amount = static_cast<int>(items_.size()), last = amount / 2, first = last - amount + 1;
    for (int i = 0; i < amount; ++i) {
        Item& item = items_[i];
        item.id = item.startId + places;
        double turns = 0;
        if (item.id >= last + 1) turns = -std::floor((item.id - last - 1) / amount + 1);
        if (item.id <= first - 1) turns = std::floor((first - 1 - item.id) / amount + 1);
        item.id += turns * amount;
        item.startId += turns * amount;
        if (std::fmod(std::nearbyint(item.id), amount) == 0) current_ = i + 1;
        layOut(item);
    }
}

void TestCircleList::layOut(const Item& item) const {
    DisplayNode& node = *item.node;
    (axis_ == Axis::x ? node.x : node.y) = item.id * interval_;
    const double away = std::abs(item.id);
    node.setScale(std::max(0.0, 1 - away * feel_.scale));
    node.setBrightness(std::max(0.0, 1 - away * feel_.bright));
}
