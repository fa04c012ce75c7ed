#include "toolkit/ui/Node.h"

#include <stdexcept>

#include "host/App.h"
#include "host/Display.h"
#include "host/Loop.h"
#include "host/Own.h"
#include "toolkit/ui/TouchDispatcher.h"

namespace ui {

void NodeList::add(TouchNodePtr node) {
    nodes_.push_back(std::move(node));
}

void NodeList::remove(const Node& node) {
    for (auto& kept : nodes_)
        if (kept.get() == &node) kept.reset();
    gaps_ = true;
    if (walks_ == 0) dropGaps();
}

TouchNodePtr NodeList::takeLast() {
    TouchNodePtr last;
    for (size_t i = nodes_.size(); i-- > 0 && !last;) last = std::move(nodes_[i]);
    return last;
}

void NodeList::dropGaps() {
    std::erase(nodes_, nullptr);
    gaps_ = false;
}

Node::Node(::NodePtr node) : node_(std::move(node)) {}

Node::~Node() = default;

void Node::remove() {
    if (removed_) return;
    removed_ = true;
    bury(shared_from_this());
    if (list_) list_->remove(*this);
    while (TouchNodePtr child = children_.takeLast()) {
        child->list_ = nullptr;
        child->remove();
    }
    node_->_ui.reset();
    if (Stage2D* stage = parent_ ? nullptr : node_->stage()) stage->_ui.reset();

    auto clear = [](auto&... events) { (events.clear(), ...); };
    clear(down_, evTapped, evTouchDown, evTouching, evTouchUp, evExcluded, evHolded, evDragBegin, evDragging,
          evDragEnd, evDropOverBegin, evDropOverring, evDropOverEnd, evDropped, evScroll, evScrollPin,
          evScrollEnd);
    stopCatchScroll();
    scrollTo_.cancel();
    agentGone_.remove();
}

Node& Node::withShape(ShapePtr shape) {
    shape_ = std::move(shape);
    return *this;
}

Node& Node::withScissor(ShapePtr shape) {
    scissor_ = std::move(shape);
    return *this;
}

Point Node::screenToLocal(Point screen) const {
    return free_ ? the<Display>().screenToContent(screen) : node_->screenToLocal(screen);
}

Point Node::toLocal(Point outer) const {
    return parent_ ? node_->parentToLocal(outer) : screenToLocal(outer);
}

void Node::dispatchTouch(TouchEvent& touch, Point outer) {
    if (node_->removed()) return remove(); // its owner let go of the display node alone
    if (!reachable()) return;
    Point p = toLocal(outer);
    if (scissor_ && !scissor_->test(p.x, p.y)) return;
    children_.walk([&](Node& child) {
        child.dispatchTouch(touch, p);
        return !touch.captured();
    });
    if (!touch.exclusive() && shape_ && shape_->test(p.x, p.y))
        guarded(the<Loop>(), "touch", [&] { down_(touch); });
}

TouchNodePtr registerNode(RtAgent& agent, DisplayNode& node) {
    if (node._ui.lock()) throw std::logic_error("the display node has a touch node already");
    if (!node.parent()) {
        Stage2D* stage = node.stage();
        return stage ? the<TouchDispatcher>().addRoot(agent, *stage) : nullptr;
    }
    TouchNodePtr parent = getOrRegisterNode(agent, *node.parent());
    if (!parent) return nullptr;
    auto made = std::make_shared<Node>(node.shared_from_this());
    made->parent_ = parent.get();
    made->list_ = &parent->children_;
    parent->children_.add(made);
    node._ui = made;
    return made;
}

TouchNodePtr getOrRegisterNode(RtAgent& agent, DisplayNode& node) {
    TouchNodePtr found = node._ui.lock();
    return found ? found : registerNode(agent, node);
}

TouchNodePtr getOrRegisterNode(RtAgent& agent, Stage2D& stage) {
    return getOrRegisterNode(agent, stage.root());
}

} // namespace ui
