#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "host/DisplayNode.h"
#include "host/Event.h"
#include "host/RtAgent.h"
#include "toolkit/ui/Scroll.h"
#include "toolkit/ui/Shape.h"
#include "toolkit/ui/TouchEvent.h"

namespace ui {

using TouchNodePtr = std::shared_ptr<Node>;

// Touch nodes in the order in which they were registered. They may come and go while the list is walked.
class NodeList {
public:
    void add(TouchNodePtr node);
    void remove(const Node& node);
    TouchNodePtr takeLast(); // nothing when empty
    // From the latest to the first, until `visit` answers false. One added meanwhile is left out.
    template <class F>
    void walk(F visit) {
        ++walks_;
        for (size_t i = nodes_.size(); i-- > 0;)
            if (nodes_[i] && !visit(*nodes_[i])) break;
        if (--walks_ == 0 && gaps_) dropGaps();
    }

private:
    void dropGaps();
    std::vector<TouchNodePtr> nodes_;
    int walks_ = 0;
    bool gaps_ = false;
};

struct Tap {
    double rawx = 0, rawy = 0; // on the screen
    double x = 0, y = 0;       // in the node
};

// What a dragged node shows to the places where it can be dropped.
struct DragEvent {
    enum class Type { dragging, dragOver };
    int index = 1;
    double x = 0, y = 0;
    double time = 0;
    Type type = Type::dragging;
    TouchNodePtr from;
    bool captured = false;
};

// The touch side of a display node. Touch nodes form a tree that mirrors the display tree; the deepest and
// latest registered gets a touch first, whatever the order of drawing. Each `catch...` switches a recogniser
// on, `stopCatch...` off again; the events are there from the start and keep their listeners meanwhile:
//     ui::getOrRegisterNode(agent, *node)->withShape(ui::Circle(40)).catchTap();
class Node : public std::enable_shared_from_this<Node> {
public:
    explicit Node(::NodePtr node); // made by the functions below
    ~Node();

    // No listener is called after this, though a running dispatch may still be inside one. Safe twice.
    void remove();
    bool removed() const { return removed_; }

    DisplayNode& node() const { return *node_; }
    Point screenToLocal(Point screen) const;

    Node& withShape(ShapePtr shape);
    Node& withScissor(ShapePtr shape); // cuts the whole subtree
    template <std::derived_from<Shape> S>
    Node& withShape(S shape) {
        return withShape(std::make_shared<S>(std::move(shape)));
    }
    template <std::derived_from<Shape> S>
    Node& withScissor(S shape) {
        return withScissor(std::make_shared<S>(std::move(shape)));
    }
    const ShapePtr& shape() const { return shape_; }
    const ShapePtr& scissor() const { return scissor_; }

    // A disabled node takes its whole subtree out of the touch tree.
    void disable() { disabled_ = true; }
    void enable() { disabled_ = false; }
    bool disabled() const { return disabled_; }

    // Released inside the node, however far the finger went, unless something else took the touch.
    Node& catchTap();
    Node& stopCatchTap();
    Event<DisplayNode&, const Tap&> evTapped;

    // The raw press, beside whatever else the touch does. evTouching comes every frame.
    Node& catchTouch();
    Node& stopCatchTouch();
    Event<DisplayNode&, TouchEvent&> evTouchDown, evTouching, evTouchUp;
    Event<> evExcluded;

    // Half a second without moving.
    Node& catchHold();
    Node& stopCatchHold();
    Event<DisplayNode&, TouchEvent&> evHolded;

    // More than 13 pixels; what still glides is caught at once, and nothing in it is tapped.
    Node& catchDrag();
    Node& stopCatchDrag();
    Event<DisplayNode&, TouchEvent&> evDragBegin, evDragging, evDragEnd;

    // Where dragged nodes can be dropped: below one of the roots that stand in `ui::needDropsNode()`.
    Node& catchDrop();
    Node& stopcatchDrop();
    Event<Node&, DragEvent&> evDropOverBegin, evDropOverring, evDropOverEnd, evDropped;
    void dispatchDrop(DragEvent& event); // of a root

    // Drags that move a value, with a fling, elastic ends and pins. Registering again replaces the settings.
    Node& catchScroll(std::shared_ptr<ScrollSettings> settings);
    Node& stopCatchScroll();
    void setScrollPosition(double value);
    void scrollTo(RtAgent& agent, int page, double speed); // to a pin, counted from 1
    bool isScrolling() const;
    bool isFlinging() const;
    Event<DisplayNode&, double> evScroll;
    Event<DisplayNode&, int> evScrollPin;
    Event<DisplayNode&, int> evScrollEnd; // 0 after a fling, else the page that scrollTo has reached

    // The hit test of the node and its subtree: children first.
    void dispatchTouch(TouchEvent& touch, Point outer);

private:
    friend class TouchDispatcher;
    friend TouchNodePtr registerNode(RtAgent& agent, DisplayNode& node);
    class Scroller;
    using Down = std::function<void(TouchEvent&)>;
    using Recogniser = std::optional<Listener>;

    bool reachable() const { return !disabled_ && !removed_ && node_->visible(); }
    Point toLocal(Point outer) const;
    Node& start(Recogniser& recogniser, Down down);
    // For what a touch calls later: does nothing once the node is removed.
    template <class F>
    TouchEvent::Function live(F function);
    // Makes the node the owner and silences everybody else.
    void take(TouchEvent& touch, TouchEvent::Function owner);
    TouchEvent::Function dragging();
    void dispatchDrop(DragEvent& event, Point outer);
    void drop(DragEvent& event);
    std::shared_ptr<ScrollSettings> scrollSettings() const;

    ::NodePtr node_;
    Node* parent_ = nullptr;
    NodeList children_;
    NodeList* list_ = nullptr; // where this node stands
    ShapePtr shape_, scissor_;
    bool free_ = false; // a root without a stage
    bool disabled_ = false, removed_ = false, catchesDrop_ = false, dropOverring_ = false;
    Event<TouchEvent&> down_; // a touch went down inside the shape
    Recogniser tap_, touch_, hold_, drag_;
    std::shared_ptr<Scroller> scroller_;
    Timer scrollTo_;
    Listener agentGone_; // of a root
};

// The touch node of a display node; made when missing, with those of all nodes above it. The agent ends the
// stage's root, should that be new. Nothing for a node that stands on no stage.
TouchNodePtr getOrRegisterNode(RtAgent& agent, DisplayNode& node);
TouchNodePtr getOrRegisterNode(RtAgent& agent, Stage2D& stage);
// The same, for a node that must not have one yet.
TouchNodePtr registerNode(RtAgent& agent, DisplayNode& node);
// A root without a stage, in content coordinates.
TouchNodePtr registerRoot(RtAgent& agent);
// Takes the next tap, wherever it is, before everything that stands on the screen now.
void tapAnywhere(RtAgent& agent, std::function<void()> callback);

// While the answer lives, only these nodes can take a touch; an empty list locks everything. A finger that is
// down already taps nothing else, either, but a drag goes on. Raw presses are still heard.
[[nodiscard]] Listener filter(const std::vector<TouchNodePtr>& allowed);

void setMaxTouchPoint(int count); // 1 at the start
std::vector<TouchNodePtr>& needDropsNode();

} // namespace ui
