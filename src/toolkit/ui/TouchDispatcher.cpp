#include "toolkit/ui/TouchDispatcher.h"

#include <set>

#include "host/App.h"
#include "host/Display.h"
#include "host/Loop.h"

namespace ui {

void TouchDispatcher::resetListeners() {
    clearListeners();
    fingers_ = the<Input>().evTouch.add([this](const TouchInput& input) { take(input); });
    frames_ = the<Loop>().root().everyFrame([this](double, double) { everyFrame(the<Loop>().now()); });
}

void TouchDispatcher::clearListeners() {
    fingers_.remove();
    frames_.cancel();
}

void TouchDispatcher::take(const TouchInput& input) {
    if (input.index < 1 || input.index > maxTouchPoint) return;
    if (touches_.size() <= static_cast<size_t>(input.index)) touches_.resize(input.index + 1);
    if (input.kind == TouchKind::down) return down(input);

    auto touch = touches_[input.index];
    if (!touch) return;
    if (input.kind == TouchKind::cancel) {
        touches_[input.index].reset();
        return touch->cancel();
    }
    touch->type = input.kind == TouchKind::up ? TouchEvent::Type::up : TouchEvent::Type::move;
    touch->x = input.x;
    touch->y = input.y;
    // Two moves of one moment say nothing about the speed.
    if (double passed = input.time - touch->time; passed > 0.005) {
        touch->vx = (touch->x - touch->lx) / passed;
        touch->vy = (touch->y - touch->ly) / passed;
        touch->lx = touch->x;
        touch->ly = touch->y;
        touch->time = input.time;
    }
    if (input.kind == TouchKind::up) {
        touches_[input.index].reset();
        preTouchUp(*touch);
        touch->touchUp();
    } else {
        preUpdateTouch(*touch);
        touch->update();
    }
}

void TouchDispatcher::down(const TouchInput& input) {
    auto touch = std::make_shared<TouchEvent>();
    touch->index = input.index;
    touch->x = touch->lx = input.x;
    touch->y = touch->ly = input.y;
    touch->time = input.time;
    // The system may lose an up. Whoever held the old touch must not hold it for ever.
    if (auto old = std::exchange(touches_[input.index], touch)) old->cancel();

    preDispatchTouch(*touch);
    const Point at = the<Display>().screenToContent({touch->x, touch->y});
    const bool onContent = the<Display>().shown().contains(at.x, at.y);
    roots_.walk([&](Node& root) {
        if (Stage2D* stage = root.node().stage(); !stage || (stage->visible() && onContent))
            root.dispatchTouch(*touch, {touch->x, touch->y});
        return true;
    });
    if (!touch->captured() && !touch->listened()) touch->over();
}

void TouchDispatcher::everyFrame(double now) {
    for (auto& touch : std::vector(touches_)) {
        if (!touch || touch->overed()) continue;
        preUpdateTouch(*touch);
        touch->type = TouchEvent::Type::time;
        touch->time = now;
        touch->update();
    }
}

TouchNodePtr TouchDispatcher::addRoot(RtAgent& agent, ::NodePtr node) {
    auto root = std::make_shared<Node>(std::move(node));
    root->node_->_ui = root;
    root->list_ = &roots_;
    root->agentGone_ = agent.evDestroyed.add([root = root.get()] { root->remove(); });
    roots_.add(root);
    return root;
}

TouchNodePtr TouchDispatcher::addRoot(RtAgent& agent, Stage2D& stage) {
    auto root = addRoot(agent, stage.rootPtr());
    stage._ui = root;
    if (stage.locks > 0) root->disable();
    return root;
}

TouchNodePtr TouchDispatcher::addFreeRoot(RtAgent& agent) {
    auto root = addRoot(agent, std::make_shared<DisplayNode>());
    root->free_ = true;
    return root;
}

TouchNodePtr registerRoot(RtAgent& agent) {
    return the<TouchDispatcher>().addFreeRoot(agent);
}

Listener filter(const std::vector<TouchNodePtr>& allowed) {
    std::set<std::weak_ptr<Node>, std::owner_less<>> set(allowed.begin(), allowed.end());
    TouchDispatcher& dispatcher = the<TouchDispatcher>();
    for (auto& touch : dispatcher.touches())
        if (touch && !set.contains(touch->target)) touch->endTap();
    auto check = [set = std::move(set)](TouchEvent& touch) {
        if (!set.contains(touch.target)) touch.cancel(); // raw presses hear that it has ended
    };
    return dispatcher.preDispatchTouch.add(
        [check = std::move(check)](TouchEvent& touch) { touch.evPreCapture.always(check); });
}

void setMaxTouchPoint(int count) {
    the<TouchDispatcher>().maxTouchPoint = count;
}

std::vector<TouchNodePtr>& needDropsNode() {
    return the<TouchDispatcher>().needDropsNode;
}

} // namespace ui
