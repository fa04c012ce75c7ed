/*
 * Turns the time of an agent into progress from 0 to 1 and writes the values between two ends to a
 * setter, a display node or a widget. A tween with an end runs through timePeriod, which calls its
 * worker at once, then frame by frame until the time is up. For nodes and widgets, tween first
 * fills absent ends from what the target shows, then blends those parts and hands them to the
 * matching show. It holds the target only weakly, so it may outlive it.
 */
#include "toolkit/effects/transition.h"

#include "toolkit/gameui/UIBase.h"

namespace transition {

// The node must already be held by a shared_ptr; otherwise the reference is empty and a tween
// through it writes nothing.
std::weak_ptr<DisplayNode> weakly(DisplayNode& target) {
    return target.weak_from_this();
}

std::weak_ptr<UIBase> weakly(UIBase& target) {
    return target.weak();
}

double linearInter(double from, double to, double x) {
    return from * (1 - x) + to * x;
}

// The ratio scales the fraction before the easing, so the end is exact only if ease(ratio) is 1.
// With ease(x) = x and ratio 0.5, a tween from 0 to 10 stops at 5.
Interpolation interManager(std::function<double(double)> ease, double ratio) {
    return [ease = std::move(ease), ratio](double from, double to, double x) {
        return from + ease(x * ratio) * (to - from);
    };
}

Timer startTransition(RtAgent& agent, std::function<void(double, double)> worker) {
    return agent.everyFrame(std::move(worker));
}

Timer timePeriod(RtAgent& agent, double time, std::function<void(double)> worker, Done done) {
    worker(0);
    // Shared, because the worker must cancel a timer whose handle exists only after everyFrame has
    // returned.
    auto timer = std::make_shared<Timer>();
    *timer = agent.everyFrame([=, start = agent.time()](double now, double) {
        // The agent's time is a sum of steps: rounding must not cost the last frame.
        if (now - start < time - 1e-6) return worker((now - start) / time);
        // A time of 0 comes straight here on the first frame, so nothing is divided by it.
        // Cancelling the timer from outside skips both the last value and `done`.
        timer->cancel();
        worker(1);
        if (done) done();
    });
    return *timer;
}

Timer change(RtAgent& agent, double time, double from, double to, std::function<void(double)> set, Done done,
             Interpolation inter) {
    return timePeriod(
        agent, time, [=](double x) { set(inter(from, to, x)); }, std::move(done));
}

Timer change(RtAgent& agent, double time, Point from, Point to, std::function<void(Point)> set, Done done,
             Interpolation inter) {
    auto between = [=](double x) { set({inter(from.x, to.x, x), inter(from.y, to.y, x)}); };
    return timePeriod(agent, time, between, std::move(done));
}

namespace {

Look lookOf(DisplayNode& node) {
    return {node.x, node.y, node.scalex, node.scaley, node.rotation, node.color.a};
}

Look lookOf(UIBase& widget) {
    // Only the place is asked of the widget itself, because show writes it back through the
    // widget's setPosition; the rest is read from its node.
    Look look = lookOf(*widget.getNode());
    Point place = widget.getPosition();
    look.x = place.x, look.y = place.y;
    return look;
}

void show(DisplayNode& node, const Look& look) {
    node.setPosition(look.x.value_or(node.x), look.y.value_or(node.y));
    node.setScale(look.scalex.value_or(node.scalex), look.scaley.value_or(node.scaley));
    node.rotation = look.rotation.value_or(node.rotation);
    node.setAlpha(look.alpha.value_or(node.color.a));
}

void show(UIBase& widget, const Look& look) {
    Point scale = widget.getScale();
    if (look.x || look.y) widget.setPosition(look.x, look.y);
    // setScale takes both axes, so an axis without a value is given the scale it has now.
    if (look.scalex || look.scaley)
        widget.setScale(look.scalex.value_or(scale.x), look.scaley.value_or(scale.y));
    if (look.rotation) widget.setRotation(look.rotation);
    if (look.alpha) widget.setAlpha(*look.alpha);
}

template <class Target>
Timer tween(RtAgent& agent, Target& target, double time, Look from, Look to, Done done, Interpolation inter) {
    // A new field of Look must be added here, and in lookOf and show, or tweens pass over it.
    static constexpr Maybe Look::*parts[] = {&Look::x,      &Look::y,        &Look::scalex,
                                             &Look::scaley, &Look::rotation, &Look::alpha};
    Look now = lookOf(target);
    for (auto part : parts) {
        // Afterwards a part has both ends or neither, which is why the blend tests only `from`.
        // With x at 40 and only an end of 100 given, it runs from 40 to 100.
        if (!(from.*part) && !(to.*part)) continue;
        if (!(from.*part)) from.*part = now.*part;
        if (!(to.*part)) to.*part = now.*part;
    }
    auto between = [=](Target& alive, double x) {
        Look look;
        for (auto part : parts)
            if (from.*part) look.*part = inter(*(from.*part), *(to.*part), x);
        show(alive, look);
    };
    // Only the writing depends on the target: `done` is called even if the target is gone by then.
    return timePeriod(agent, time, on(target, between), std::move(done));
}

} // namespace

Timer interpolationTransition(RtAgent& agent, DisplayNode& target, double time, const Look& from,
                              const Look& to, Done done, Interpolation inter) {
    return tween(agent, target, time, from, to, std::move(done), std::move(inter));
}

Timer interpolationTransition(RtAgent& agent, UIBase& target, double time, const Look& from, const Look& to,
                              Done done, Interpolation inter) {
    return tween(agent, target, time, from, to, std::move(done), std::move(inter));
}

Timer move(RtAgent& agent, DisplayNode& target, double time, Maybe x0, Maybe y0, Maybe x1, Maybe y1,
           Done done, Interpolation inter) {
    return tween(agent, target, time, {.x = x0, .y = y0}, {.x = x1, .y = y1}, std::move(done),
                 std::move(inter));
}

Timer moveTo(RtAgent& agent, DisplayNode& target, double time, Maybe x1, Maybe y1, Done done) {
    return move(agent, target, time, {}, {}, x1, y1, std::move(done));
}

Timer moveFromDelta(RtAgent& agent, DisplayNode& target, double time, double dx, double dy, Done done) {
    // The absent end becomes the present place: a node at x = 100 with dx = -30 jumps to 70 and
    // slides back to 100.
    return move(agent, target, time, target.x + dx, target.y + dy, {}, {}, std::move(done));
}

Timer scaleTo(RtAgent& agent, DisplayNode& target, double time, Maybe scalex, Maybe scaley, Done done) {
    return interpolationTransition(agent, target, time, {}, {.scalex = scalex, .scaley = scaley},
                                   std::move(done));
}

} // namespace transition
