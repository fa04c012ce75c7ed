#pragma once

#include <functional>
#include <memory>

#include "host/Event.h"
#include "host/Geometry.h"

namespace ui {

class Node;

// One finger from its down to its up. Recognisers share it: whoever captures it owns it, until another
// captures it in turn; `exclude` silences all others, `over` ends it for everybody.
class TouchEvent {
public:
    enum class Type { down, move, up, time }; // time: once a frame, also while the finger rests
    enum class Phase { update, up };
    using Function = std::function<void(Phase, TouchEvent&)>;

    int index = 1;       // touch points count from 1
    double x = 0, y = 0; // view pixels
    double time = 0;
    Type type = Type::down;
    double lx = 0, ly = 0;      // the position of the latest velocity sample
    double vx = 0, vy = 0;      // pixels a second
    std::weak_ptr<Node> target; // who last made itself the owner

    bool captured() const { return captured_; }
    bool exclusive() const { return exclusive_; }
    bool overed() const { return overed_; }
    bool listened() const { return !evUpdate.empty(); }

    // Refused when a listener of evPreCapture ends the touch. An earlier owner loses it without notice.
    void capture(Function owner);
    [[nodiscard]] Listener addListener(Function listener) { return evUpdate.add(std::move(listener)); }
    void exclude();
    void over();

    void update();
    void touchUp();
    // The finger is gone without a release: drags and presses end, and nothing is tapped.
    void cancel();
    bool cancelled() const { return cancelled_; }
    // Its release taps nothing; a drag or a press goes on.
    void endTap() { canTap_ = false; }
    bool canTap() const { return canTap_ && !cancelled_; }

    Point localPosition() const; // in the target's coordinates; without a target, on the screen

    Event<Phase, TouchEvent&> evUpdate;
    Event<TouchEvent&> evPreCapture, evCaptured, evExclude, evOvered;

private:
    void tell(Phase phase);

    std::shared_ptr<Function> owner_;
    bool captured_ = false, exclusive_ = false, overed_ = false, cancelled_ = false, canTap_ = true;
};

} // namespace ui
