#pragma once

#include <memory>
#include <vector>

#include "host/Event.h"
#include "host/Input.h"
#include "toolkit/ui/Node.h"

namespace ui {

// Hands the fingers' touches to the touch nodes: the latest root first, so that the dialog above wins.
class TouchDispatcher {
public:
    TouchDispatcher() { resetListeners(); }

    // Without listeners it hears no finger at all, whoever waits for one.
    void clearListeners();
    void resetListeners();

    TouchNodePtr addRoot(RtAgent& agent, Stage2D& stage);
    TouchNodePtr addFreeRoot(RtAgent& agent);

    int maxTouchPoint = 1; // fingers beyond are ignored
    std::vector<TouchNodePtr> needDropsNode;
    const std::vector<std::shared_ptr<TouchEvent>>& touches() const { return touches_; }

    // Before a touch is dispatched, before each of its updates, and before its up.
    Event<TouchEvent&> preDispatchTouch, preUpdateTouch, preTouchUp;

private:
    void take(const TouchInput& input);
    void down(const TouchInput& input);
    void everyFrame(double now);
    TouchNodePtr addRoot(RtAgent& agent, ::NodePtr node);

    NodeList roots_;
    std::vector<std::shared_ptr<TouchEvent>> touches_; // by touch point, from 1; none after its up
    Listener fingers_;
    Timer frames_;
};

} // namespace ui
