#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "host/DisplayNode.h"
#include "host/RtAgent.h"

class UIBase;

// Tweens. Each runs on the agent that it is given, shows its start at once and its exact end in the last
// frame, and calls back then. It ends early with its agent, or by `cancel` of the timer it returns. A target
// that is gone is no longer written to.
namespace transition {

using Maybe = std::optional<double>; // absent: what the target has when the tween starts
using Done = std::function<void()>;
using Interpolation = std::function<double(double from, double to, double x)>;

double linearInter(double from, double to, double x);
// Eases by a function of the fraction.
Interpolation interManager(std::function<double(double)> ease, double ratio = 1);

// Every frame until cancelled.
Timer startTransition(RtAgent& agent, std::function<void(double time, double step)> worker);
// Progress from 0 to 1.
Timer timePeriod(RtAgent& agent, double time, std::function<void(double progress)> worker, Done done = {});
// Calls a setter with the values between.
Timer change(RtAgent& agent, double time, double from, double to, std::function<void(double)> set,
             Done done = {}, Interpolation inter = linearInter);

// The same for a pair: a size, a place.
Timer change(RtAgent& agent, double time, Point from, Point to, std::function<void(Point)> set,
             Done done = {}, Interpolation inter = linearInter);

// What a target shows. A tween leaves alone what neither of its ends has.
struct Look {
    Maybe x{}, y{}, scalex{}, scaley{}, rotation{}, alpha{};
};
Timer interpolationTransition(RtAgent& agent, DisplayNode& target, double time, const Look& from,
                              const Look& to, Done done = {}, Interpolation inter = linearInter);
Timer interpolationTransition(RtAgent& agent, UIBase& target, double time, const Look& from, const Look& to,
                              Done done = {}, Interpolation inter = linearInter);

Timer move(RtAgent& agent, DisplayNode& target, double time, Maybe x0, Maybe y0, Maybe x1, Maybe y1,
           Done done = {}, Interpolation inter = linearInter);
Timer moveTo(RtAgent& agent, DisplayNode& target, double time, Maybe x1, Maybe y1, Done done = {});
Timer moveFromDelta(RtAgent& agent, DisplayNode& target, double time, double dx, double dy, Done done = {});
Timer scaleTo(RtAgent& agent, DisplayNode& target, double time, Maybe scalex, Maybe scaley, Done done = {});
template <class Target>
Timer fadeIn(RtAgent& agent, Target& target, double time, Done done = {}) {
    return interpolationTransition(agent, target, time, {.alpha = 0}, {.alpha = 1}, std::move(done));
}
template <class Target>
Timer fadeOut(RtAgent& agent, Target& target, double time, Done done = {}) { // it stays shown
    return interpolationTransition(agent, target, time, {.alpha = 1}, {.alpha = 0}, std::move(done));
}

std::weak_ptr<DisplayNode> weakly(DisplayNode& target);
std::weak_ptr<UIBase> weakly(UIBase& target);
// `function(target, ...)` for later: does nothing once the target is gone.
template <class Target, class F>
auto on(Target& target, F function) {
    return [weak = weakly(target), function = std::move(function)](auto... args) {
        if (auto alive = weak.lock()) function(*alive, args...);
    };
}

} // namespace transition
