#include "toolkit/ui/keys.h"

#include <map>

#include "host/App.h"
#include "host/Input.h"

namespace ui {
namespace {

struct Keys {
    std::map<std::string, std::weak_ptr<KeyNode>> nodes;
    Listener keyboard = the<Input>().evKey.add([this](const KeyInput& input) {
        if (auto node = nodes[input.key].lock()) node->take(input.down);
    });
};

} // namespace

void KeyNode::take(bool down) {
    if (!down) {
        holding_.cancel();
        evKeyUp();
        evStopHolding();
    } else if (!pressed()) {
        holding_ = agent_.everyFrame(
            [this, since = agent_.time()](double time, double step) { evKeyHolding(time - since, step); });
        evKeyDown();
    }
}

void KeyNode::remove() {
    agent_.remove();
    evKeyDown.clear();
    evKeyUp.clear();
    evKeyHolding.clear();
    evStopHolding.clear();
}

std::shared_ptr<KeyNode> registerKey(RtAgent& agent, const std::string& key) {
    auto node = std::make_shared<KeyNode>(agent);
    agent.evDestroyed.always([node] { node->remove(); });
    if (auto earlier = std::exchange(theOrNew<Keys>().nodes[key], node).lock()) earlier->remove();
    return node;
}

} // namespace ui
