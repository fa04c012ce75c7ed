#pragma once

#include <memory>
#include <string>

#include "host/Event.h"
#include "host/RtAgent.h"

namespace ui {

// A key of the keyboard, for desktops.
class KeyNode {
public:
    explicit KeyNode(RtAgent& agent) : agent_(agent, "key") {}

    Event<> evKeyDown, evKeyUp;         // once, however often a key that is held repeats
    Event<double, double> evKeyHolding; // every frame until the release: seconds since the press, step
    Event<> evStopHolding;

    bool pressed() const { return holding_.active(); }
    void take(bool down); // what the keyboard says
    void remove();        // safe twice

private:
    RtAgent agent_;
    Timer holding_;
};

// The node of a key ("A", "Left", "F1"), in place of an earlier one. It ends with the agent.
std::shared_ptr<KeyNode> registerKey(RtAgent& agent, const std::string& key);

} // namespace ui
