#include "toolkit/effects/transition.h"

#include "toolkit/gameui/UIBase.h"

namespace transition {

std::weak_ptr<DisplayNode> weakly(DisplayNode& target) {
    return target.weak_from_this();
}

std::weak_ptr<UIBase> weakly(UIBase& target) {
    return target.weak();
}

double linearInter(double from, double to, double x) {
    return from * (1 - x) + to * x;
}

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
    auto timer = std::make_shared<Timer>();
    *timer = agent.everyFrame([=, start = agent.time()](double now, double) {
        // The agent's time is a sum of steps: rounding must not cost the last frame.
        if (now - start < time - 1e-6) return worker((now - start) / time);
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

Timer move(RtAgent& agent, DisplayNode& target, double time, Maybe x0, Maybe y0, Maybe x1, Maybe y1,
           Done done, Interpolation inter) {
    Point from{x0.value_or(target.x), y0.value_or(target.y)},
        to{x1.value_or(target.x), y1.value_or(target.y)};
    auto place = [=](DisplayNode& node, double x) {
        node.setPosition(inter(from.x, to.x, x), inter(from.y, to.y, x));
    };
    return timePeriod(agent, time, on(target, place), std::move(done));
}

Timer moveTo(RtAgent& agent, DisplayNode& target, double time, Maybe x1, Maybe y1, Done done) {
    return move(agent, target, time, {}, {}, x1, y1, std::move(done));
}

Timer moveFromDelta(RtAgent& agent, DisplayNode& target, double time, double dx, double dy, Done done) {
    return move(agent, target, time, target.x + dx, target.y + dy, {}, {}, std::move(done));
}

Timer scaleTo(RtAgent& agent, DisplayNode& target, double time, Maybe scalex, Maybe scaley, Done done) {
    Point from{target.scalex, target.scaley}, to{scalex.value_or(from.x), scaley.value_or(from.y)};
    auto scale = [=](DisplayNode& node, double x) {
        node.setScale(linearInter(from.x, to.x, x), linearInter(from.y, to.y, x));
    };
    return timePeriod(agent, time, on(target, scale), std::move(done));
}

template <class Target>
static Timer fade(RtAgent& agent, Target& target, double time, double from, double to, Done done) {
    return change(agent, time, from, to, on(target, [](Target& t, double alpha) { t.setAlpha(alpha); }),
                  std::move(done));
}

Timer fadeIn(RtAgent& agent, DisplayNode& target, double time, Done done) {
    return fade(agent, target, time, 0, 1, std::move(done));
}

Timer fadeOut(RtAgent& agent, DisplayNode& target, double time, Done done) {
    return fade(agent, target, time, 1, 0, std::move(done));
}

Timer fadeIn(RtAgent& agent, UIBase& target, double time, Done done) {
    return fade(agent, target, time, 0, 1, std::move(done));
}

Timer fadeOut(RtAgent& agent, UIBase& target, double time, Done done) {
    return fade(agent, target, time, 1, 0, std::move(done));
}

} // namespace transition
