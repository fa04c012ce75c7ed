#include <cmath>

#include "host/App.h"
#include "host/Display.h"
#include "toolkit/ui/Node.h"
#include "toolkit/ui/TouchDispatcher.h"

// The recognisers. Each listens for touches that go down inside the node's shape, and keeps what it has to
// remember of a touch in the functions that it leaves with it.
namespace ui {

using Phase = TouchEvent::Phase;

// In the game's pixels: on a fine screen a finger covers many of the view's.
static double distance(const TouchEvent& touch, Point from) {
    const Display& display = the<Display>();
    const Point a = display.screenToContent({touch.x, touch.y}), b = display.screenToContent(from);
    return std::abs(a.x - b.x) + std::abs(a.y - b.y);
}

static bool taken(const TouchEvent& touch) {
    return touch.overed() || touch.exclusive();
}

// What stands above, like a dialog's button, has the touch: what lies behind can't take it away.
static bool ofAnotherStage(const TouchEvent& touch, const DisplayNode& node) {
    const TouchNodePtr target = touch.target.lock();
    return target && target->node().stage() != node.stage();
}

Node& Node::start(Recogniser& recogniser, Down down) {
    if (!recogniser) recogniser = down_.add(std::move(down));
    return *this;
}

template <class F>
TouchEvent::Function Node::live(F function) {
    return [this, self = weak_from_this(), function = std::move(function)](Phase phase,
                                                                           TouchEvent& touch) mutable {
        TouchNodePtr keep = self.lock();
        if (keep && !removed_) function(phase, touch);
    };
}

void Node::take(TouchEvent& touch, TouchEvent::Function owner) {
    touch.target = weak_from_this();
    touch.capture(std::move(owner));
    touch.exclude();
}

Node& Node::catchTap() {
    return start(tap_, [this](TouchEvent& touch) {
        if (touch.captured()) return;
        touch.target = weak_from_this();
        touch.capture(live([this](Phase phase, TouchEvent& touch) {
            if (phase != Phase::up) return;
            touch.over();
            Point p = screenToLocal({touch.x, touch.y});
            if (touch.canTap() && shape_ && shape_->test(p.x, p.y))
                evTapped(*node_, {touch.x, touch.y, p.x, p.y});
        }));
    });
}

Node& Node::catchTouch() {
    return start(touch_, [this](TouchEvent& touch) {
        touch.evExclude.always([this, self = weak_from_this()](TouchEvent& touch) {
            TouchNodePtr keep = self.lock();
            if (!keep) return;
            evTouchUp(*node_, touch);
            evExcluded();
        });
        if (touch.overed()) return;
        evTouchDown(*node_, touch);
        touch
            .addListener(live([this](Phase phase, TouchEvent& touch) {
                (phase == Phase::up ? evTouchUp : evTouching)(*node_, touch);
            }))
            .detach();
    });
}

Node& Node::catchHold() {
    return start(hold_, [this](TouchEvent& touch) {
        if (taken(touch) || ofAnotherStage(touch, *node_)) return;
        auto wait = [this, from = Point{touch.x, touch.y}, since = touch.time, moved = false](
                        Phase phase, TouchEvent& touch) mutable {
            moved = moved || distance(touch, from) > 5;
            if (phase == Phase::up || moved || taken(touch) || touch.time - since <= 0.5) return;
            take(touch, [](Phase, TouchEvent&) {});
            evHolded(*node_, touch);
        };
        touch.addListener(live(std::move(wait))).detach();
    });
}

Node& Node::catchDrag() {
    return start(drag_, [this](TouchEvent& touch) {
        if (taken(touch) || ofAnotherStage(touch, *node_)) return;
        auto begin = [this](TouchEvent& touch) {
            take(touch, dragging());
            evDragBegin(*node_, touch);
        };
        if (isFlinging()) return begin(touch);
        touch
            .addListener(live([=, from = Point{touch.x, touch.y}](Phase phase, TouchEvent& touch) {
                if (phase != Phase::up && !taken(touch) && distance(touch, from) > 13) begin(touch);
            }))
            .detach();
    });
}

TouchEvent::Function Node::dragging() {
    return live([this](Phase phase, TouchEvent& touch) {
        bool up = phase == Phase::up;
        (up ? evDragEnd : evDragging)(*node_, touch);
        auto type = up && !touch.cancelled() ? DragEvent::Type::dragOver : DragEvent::Type::dragging;
        DragEvent event{touch.index, touch.x, touch.y, touch.time, type, shared_from_this()};
        auto& roots = needDropsNode();
        for (auto& root : std::vector(roots.rbegin(), roots.rend())) root->dispatchDrop(event);
    });
}

Node& Node::catchDrop() {
    catchesDrop_ = true;
    return *this;
}

Node& Node::stopcatchDrop() {
    catchesDrop_ = dropOverring_ = false;
    return *this;
}

void Node::dispatchDrop(DragEvent& event) {
    dispatchDrop(event, {event.x, event.y});
}

void Node::dispatchDrop(DragEvent& event, Point outer) {
    if (!reachable()) return;
    Point p = toLocal(outer);
    if (scissor_ && !scissor_->test(p.x, p.y)) return;
    children_.walk([&](Node& child) {
        child.dispatchDrop(event, p);
        return !event.captured;
    });
    if (event.from.get() == this) return;
    if (shape_ && shape_->test(p.x, p.y)) return drop(event);
    event.captured = false;
    if (std::exchange(dropOverring_, false)) evDropOverEnd(*this, event);
}

void Node::drop(DragEvent& event) {
    if (!catchesDrop_) return;
    event.captured = true;
    if (event.type == DragEvent::Type::dragOver) {
        evDropOverEnd(*this, event);
        evDropped(*this, event);
    } else {
        (std::exchange(dropOverring_, true) ? evDropOverring : evDropOverBegin)(*this, event);
    }
}

void tapAnywhere(RtAgent& agent, std::function<void()> callback) {
    TouchNodePtr root = registerRoot(agent);
    root->withShape(ScreenMask()).catchTap();
    root->evTapped.always([root = root.get(), callback = std::move(callback)](DisplayNode&, const Tap&) {
        root->remove();
        callback();
    });
}

Node& Node::stopCatchTap() {
    tap_.reset();
    return *this;
}

Node& Node::stopCatchTouch() {
    touch_.reset();
    return *this;
}

Node& Node::stopCatchHold() {
    hold_.reset();
    return *this;
}

Node& Node::stopCatchDrag() {
    drag_.reset();
    return *this;
}

} // namespace ui
