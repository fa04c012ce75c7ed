/*
 * A collection of ready-made effects for widgets and display nodes. Most functions only choose
 * start and end values and pass them to a transition on the given agent, which reports through
 * `done`; values left empty are handed on as empty. Effects that hide or displace their target put
 * it right before the caller's `done` runs. The endless ones return an Effect, whose cancel() also
 * restores the target, and the list and scroll functions stagger single effects by waits on the
 * agent.
 */
#include "toolkit/effects/trailer.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "host/App.h"
#include "host/Pictures.h"
#include "toolkit/core/algorithm.h"
#include "toolkit/display/Stages.h"
#include "toolkit/gameui/gameui.h"
#include "toolkit/sprites/Animation.h"
#include "toolkit/ui/Node.h"

namespace trailer {

using std::numbers::pi;
using transition::interpolationTransition;
using transition::on;

namespace {

// What puts the target right comes before what the caller waits for.
template <class Target, class F>
Done finally(Target& target, F right, Done done) {
    // In this order a caller may show or move the target again in `done` without having it undone
    // straight after. `done` may be empty.
    return [right = on(target, std::move(right)), done = std::move(done)] {
        right();
        if (done) done();
    };
}

// The alpha goes back to 1, so that a later show() brings the node back in full.
void hideWhole(DisplayNode& node) {
    node.hide();
    node.setAlpha(1);
}

// Starts slowly and is fastest at the end: from 1 to 0 it gives 1 at the start, about 0.71 halfway
// and 0 at the end.
double quarterCosine(double from, double to, double x) {
    return (from - to) * std::cos(x * pi / 2) + to;
}

// Up to the next multiple of the step; what is one already must stay, in spite of binary fractions.
Interpolation stepped(double step) {
    double steps = 1 / step;
    return [steps](double from, double to, double x) {
        // With a step of 0.5, 1.2 becomes ceil(2.4) / 2 = 1.5. The small subtraction keeps a 3
        // that came out as 3.0000000001 from becoming 3.5.
        return std::ceil(transition::linearInter(from, to, x) * steps - 1e-6) / steps;
    };
}

} // namespace

Timer uiNodeMove(RtAgent& agent, UIBase& target, double time, Maybe x0, Maybe y0, Maybe x1, Maybe y1,
                 Done done) {
    return interpolationTransition(agent, target, time, {.x = x0, .y = y0}, {.x = x1, .y = y1},
                                   std::move(done));
}

Timer uiNodeMoveTo(RtAgent& agent, UIBase& target, double time, Maybe x1, Maybe y1, Done done) {
    return uiNodeMove(agent, target, time, {}, {}, x1, y1, std::move(done));
}

Timer uiNodeMoveFrom(RtAgent& agent, UIBase& target, double time, Maybe x0, Maybe y0, Done done) {
    return uiNodeMove(agent, target, time, x0, y0, {}, {}, std::move(done));
}

Timer uiNodeMoveOut(RtAgent& agent, UIBase& target, double time, Maybe x1, Maybe y1, Done done) {
    // The position is taken now, before the move changes it, and the widget is back there when
    // `done` runs.
    auto back = [at = target.getPosition()](UIBase& widget) { widget.setPosition(at.x, at.y); };
    return uiNodeMoveTo(agent, target, time, x1, y1, finally(target, back, std::move(done)));
}

Timer uiNodeMoveToDistance(RtAgent& agent, UIBase& target, double time, double dx, double dy, Done done) {
    // The distance counts from where the widget stands at the call, even if another move is still
    // under way.
    Point at = target.getPosition();
    return uiNodeMoveTo(agent, target, time, at.x + dx, at.y + dy, std::move(done));
}

Timer uiNodeMoveFromDistance(RtAgent& agent, UIBase& target, double time, double dx, double dy, Done done) {
    // The present place is the goal here, and the distance gives the start: at x 100 with dx 50
    // the way begins at 150.
    Point at = target.getPosition();
    return uiNodeMoveFrom(agent, target, time, at.x + dx, at.y + dy, std::move(done));
}

// The distance leads away from the present place, and uiNodeMoveOut() returns the widget there at
// the end.
Timer uiNodeMoveOutDistance(RtAgent& agent, UIBase& target, double time, double dx, double dy, Done done) {
    Point at = target.getPosition();
    return uiNodeMoveOut(agent, target, time, at.x + dx, at.y + dy, std::move(done));
}

Timer uiNodeAppearMoveIn(RtAgent& agent, UIBase& target, double time, Maybe x, Maybe y, Done done) {
    return interpolationTransition(agent, target, time, {.x = x, .y = y, .alpha = 0}, {.alpha = 1},
                                   std::move(done));
}

Timer uiNodeScale(RtAgent& agent, UIBase& target, double time, double fromscalex, double fromscaley,
                  double scalex, double scaley, Done done, Interpolation inter) {
    return interpolationTransition(agent, target, time, {.scalex = fromscalex, .scaley = fromscaley},
                                   {.scalex = scalex, .scaley = scaley}, std::move(done), std::move(inter));
}

Timer uiNodeScaleIn(RtAgent& agent, UIBase& target, double time, double scalex, double scaley, Done done) {
    // The present scale is the goal, so it is read before the transition sets the start.
    Point scale = target.getScale();
    return uiNodeScale(agent, target, time, scalex, scaley, scale.x, scale.y, std::move(done));
}

Timer uiNodeFadeIn(RtAgent& agent, UIBase& target, double time, Done done) {
    // The widget may be hidden, and a change of alpha alone would not bring it up.
    target.show();
    return transition::fadeIn(agent, target, time, std::move(done));
}

Timer uiNodeFadeOut(RtAgent& agent, UIBase& target, double time, Done done) {
    auto hide = [](UIBase& widget) {
        widget.hide();
        widget.setAlpha(1);
    };
    return transition::fadeOut(agent, target, time, finally(target, hide, std::move(done)));
}

Timer uiNodeAppearIn(RtAgent& agent, UIBase& target, double time, double scalex, double scaley, Done done) {
    // The goal is scale 1 whatever the node had before, unlike uiNodeScaleIn(), which ends at the
    // present scale.
    return interpolationTransition(agent, *target.getNode(), time,
                                   {.scalex = scalex, .scaley = scaley, .alpha = 0},
                                   {.scalex = 1, .scaley = 1, .alpha = 1}, std::move(done));
}

Timer uiNodeAppearOut(RtAgent& agent, UIBase& target, double time, double scalex, double scaley, Done done) {
    return interpolationTransition(agent, *target.getNode(), time, {.scalex = 1, .scaley = 1, .alpha = 1},
                                   {.scalex = scalex, .scaley = scaley, .alpha = 0}, std::move(done));
}

Timer uiNodeAppearOutFrom(RtAgent& agent, UIBase& target, double time, double scalex, double scaley,
                          double alpha, Done done) {
    return interpolationTransition(agent, target, time, {.scalex = 1, .scaley = 1, .alpha = alpha},
                                   {.scalex = scalex, .scaley = scaley, .alpha = 0}, std::move(done));
}

Timer uiNodeRotation(RtAgent& agent, UIBase& target, double time, double speed) {
    return rotation(agent, *target.getNode(), time, speed);
}

Timer uiNoderotationFrom(RtAgent& agent, UIBase& target, double time, double from, Done done) {
    return interpolationTransition(agent, *target.getNode(), time, {.rotation = from}, {}, std::move(done));
}

Timer moveDistance(RtAgent& agent, DisplayNode& target, double time, double dx, double dy, Done done) {
    return transition::moveTo(agent, target, time, target.x + dx, target.y + dy, std::move(done));
}

Timer moveFromDistance(RtAgent& agent, DisplayNode& target, double time, double dx, double dy, Done done) {
    return transition::moveFromDelta(agent, target, time, dx, dy, std::move(done));
}

Timer appearMoveIn(RtAgent& agent, DisplayNode& target, double time, Maybe x, Maybe y, Done done) {
    return interpolationTransition(agent, target, time, {.x = x, .y = y, .alpha = 0}, {.alpha = 1},
                                   std::move(done));
}

Timer appearMoveOutFromDistance(RtAgent& agent, DisplayNode& target, double time, double dx, double dy,
                                Done done) {
    // The distance is subtracted: from x 300 a dx of 100 leads to 200.
    return interpolationTransition(agent, target, time, {.alpha = 1},
                                   {.x = target.x - dx, .y = target.y - dy, .alpha = 0}, std::move(done));
}

Timer appearIn(RtAgent& agent, DisplayNode& target, double time, double scalex, double scaley, Done done) {
    return interpolationTransition(agent, target, time, {.scalex = scalex, .scaley = scaley, .alpha = 0},
                                   {.alpha = 1}, std::move(done));
}

Timer appearOut(RtAgent& agent, DisplayNode& target, double time, double scalex, double scaley, Done done) {
    return interpolationTransition(agent, target, time, {.alpha = 0},
                                   {.scalex = scalex, .scaley = scaley, .alpha = 1}, std::move(done));
}

Timer appearalphaOut(RtAgent& agent, DisplayNode& target, double time, double scalex, double scaley,
                     Done done) {
    return interpolationTransition(agent, target, time, {.alpha = 1},
                                   {.scalex = scalex, .scaley = scaley, .alpha = 0}, std::move(done));
}

Timer scale(RtAgent& agent, DisplayNode& target, double time, Maybe scalex, Maybe scaley, Maybe scaleDesx,
            Maybe scaleDesy, Done done) {
    return interpolationTransition(agent, target, time, {.scalex = scalex, .scaley = scaley},
                                   {.scalex = scaleDesx, .scaley = scaleDesy}, std::move(done));
}

Timer scaleOut(RtAgent& agent, DisplayNode& target, double time, double scalex, Maybe scaley, Done done) {
    // Without a second value the first one holds for both axes.
    return scale(agent, target, time, {}, {}, scalex, scaley.value_or(scalex), std::move(done));
}

Timer scaleIn(RtAgent& agent, DisplayNode& target, double time, double scalex, Maybe scaley, Done done) {
    return scale(agent, target, time, scalex, scaley.value_or(scalex), {}, {}, std::move(done));
}

Timer fadeIn(RtAgent& agent, DisplayNode& target, double time, Done done) {
    return transition::fadeIn(agent, target, time, std::move(done));
}

Timer fadeOut(RtAgent& agent, DisplayNode& target, double time, Done done) {
    return transition::fadeOut(agent, target, time, finally(target, hideWhole, std::move(done)));
}

Timer flash(RtAgent& agent, DisplayNode& target, double time, Done done) {
    // The wave rises and falls three times, with peaks at 1/6, 1/2 and 5/6 of the time, and is
    // back at `from` when x is 1.
    auto pulses = [](double from, double to, double x) {
        return from + (to - from) * (1 - std::cos(x * 6 * pi)) / 2;
    };
    return interpolationTransition(agent, target, time, {.alpha = 0}, {.alpha = 1}, std::move(done), pulses);
}

Timer light(RtAgent& agent, DisplayNode& target, double time, double light, Done done) {
    // The brightness begins at `light` and ends at the normal 1.
    return transition::change(agent, time, light, 1,
                              on(target, [](DisplayNode& node, double value) { node.setBrightness(value); }),
                              std::move(done));
}

Timer rotation(RtAgent& agent, DisplayNode& target, double time, double speed) {
    // The speed is per unit of time, so the goal is reached evenly with it: speed 2 for a time of
    // 3 leads to a rotation of 6.
    return interpolationTransition(agent, target, time, {}, {.rotation = speed * time});
}

// The front narrows to nothing in the first half of the time, and only then does the back widen in
// the second. The agent is held by reference and must outlast the turn.
void turnOverX(RtAgent& agent, DisplayNode& front, DisplayNode& back, double time, Done done) {
    auto turn = [&agent, time](DisplayNode& node, double from, double to, Done then) {
        interpolationTransition(agent, node, time / 2, {.scalex = from}, {.scalex = to}, std::move(then),
                                quarterCosine);
    };
    // Read beforehand, because the front's own scale is 0 by the time the back needs it.
    double width = front.scalex;
    turn(front, width, 0, on(back, [=](DisplayNode& node) { turn(node, 0, width, done); }));
}

Timer barProgress(RtAgent& agent, gameui::LoadingBar& target, double time, Maybe from, double to, Done done,
                  Interpolation inter) {
    // The callback is handed a plain UIBase, so the bar itself is captured to reach setValue().
    auto set = on(target, [&target](UIBase&, double value) { target.setValue(value); });
    return transition::change(agent, time, from.value_or(target.getValue()), to, set, std::move(done),
                              std::move(inter));
}

Timer changeBarNumber(RtAgent& agent, gameui::LoadingBar& target, double time, Maybe from, double to,
                      Done done) {
    // Whole numbers only, rounded up: from 3 to 5, a quarter of the way is 3.5 and shows 4.
    return barProgress(agent, target, time, from, to, std::move(done), stepped(1));
}

Timer changeTextNumber(RtAgent& agent, gameui::Label& target, double time, double from, double to,
                       double step, Done done) {
    auto set = on(target, [&target](UIBase&, double value) { target.setText(value); });
    return transition::change(agent, time, from, to, set, std::move(done), stepped(step));
}

// Restores at most once: after the first call the timer is no longer active, and a second call
// returns at once.
void Effect::cancel() {
    if (!timer.active()) return;
    timer.cancel();
    if (restore) restore();
}

// The phase follows the agent's time, so all that breathes on one agent breathes together.
static Effect everyFrame(RtAgent& agent, DisplayNode& target, std::function<void(DisplayNode&, double)> show,
                         Done restore = {}) {
    auto step = on(target, std::move(show));
    return {agent.everyFrame([step](double time, double) { step(time); }), std::move(restore)};
}

Effect uiNodeBreath(RtAgent& agent, UIBase& target, double time) {
    return everyFrame(agent, *target.getNode(), [time](DisplayNode& node, double t) {
        node.setAlpha(0.5 - 0.5 * std::cos(t / (time * 2 * pi)));
    });
}

Effect breathScale(RtAgent& agent, DisplayNode& target, double time, double amplitude) {
    return everyFrame(agent, target, [time, amplitude](DisplayNode& node, double t) {
        // One breath lasts `time`: with time 2 and amplitude 0.1 the scale is 1.1 after half a
        // second and 0.9 after one and a half.
        node.setScale(1 + amplitude * std::sin(t * 2 * pi / time));
    });
}

Effect breathAlpha(RtAgent& agent, DisplayNode& target, double time, double amplitude) {
    return everyFrame(agent, target, [time, amplitude](DisplayNode& node, double t) {
        // The amplitude is the whole width of the swing: 0.4 moves the alpha between 0.3 and 0.7.
        node.setAlpha(0.5 + amplitude * std::sin(t * 2 * pi / time) / 2);
    });
}

Effect breathWithFunctionAB(RtAgent& agent, DisplayNode& target, Done funcA, Done funcB, double time) {
    auto show = [=](DisplayNode& node, double t) {
        // The two take turns, B first: with time 2, t = 1 gives ceil(0.5) = 1 and so B, t = 3
        // gives 2 and so A. The chosen one is called in every frame of its turn, so it has to bear
        // repetition.
        const Done& chosen = std::fmod(std::ceil(t / time), 2) == 0 ? funcA : funcB;
        if (chosen) chosen();
        // The wave is lowest at whole multiples of `time`, just where the choice changes, so the
        // switch happens while the node is faintest.
        node.setAlpha(0.7 - 0.8 * std::cos(t * 2 * pi / time));
    };
    return everyFrame(agent, target, show, on(target, [](DisplayNode& node) { node.setAlpha(1); }));
}

Effect uiNodeChangeText(RtAgent& agent, gameui::Label& target, const std::string& textA,
                        const std::string& textB, double time) {
    auto text = [&target](const std::string& shown) {
        return on(target, [&target, shown](UIBase&) {
            // This runs in each frame, so the text is set only when it really changes.
            if (target.getText() != shown) target.setText(shown);
        });
    };
    return breathWithFunctionAB(agent, *target.getNode(), text(textA), text(textB), time);
}

Effect shakeInterval(RtAgent& agent, UIBase& target, double interval, double shakeTime, int shakeTimes,
                     double amplitude) {
    // The rotation at rest is captured once, before the first shake, so that repeated shakes
    // cannot add up.
    auto turn =
        on(*target.getNode(), [rest = target.getNode()->rotation, amplitude](DisplayNode& node, double part) {
            node.rotation = rest + amplitude * part;
        });
    auto shake = [=, &agent] {
        transition::timePeriod(agent, 2 * shakeTime * shakeTimes, [=](double x) {
            // With three shakes, x = 0.25 gives a phase of 1.5, which the next line folds to 0.5
            // on the way back. At x = 1 the phase is 0 and the node is at rest again.
            double phase = std::fmod(2 * shakeTimes * x, 2); // there and back again
            turn(std::min(phase, 2 - phase));
        });
    };
    // Part 0 is the rotation at rest.
    return {agent.interval(interval, shake), [turn] { turn(0); }};
}

namespace {

// One after another, the first at once; `done` after the last one's turn.
void inTurn(RtAgent& agent, const std::vector<Done>& steps, double interval, const Done& done) {
    // Three steps at an interval of 0.2 start at 0, 0.2 and 0.4, and `done` follows at 0.6. It
    // counts starts and does not know how long a step takes. With an empty list `done` still goes
    // through the agent, with a wait of 0.
    for (size_t i = 0; i < steps.size(); ++i)
        i == 0 ? steps[0]() : void(agent.wait(static_cast<double>(i) * interval, steps[i]));
    if (done) agent.wait(static_cast<double>(steps.size()) * interval, done);
}

Done later(RtAgent& agent, double time, Done done) {
    // For callers whose last step is still moving when its turn is over: the returned function
    // adds a further wait before `done`.
    return [=, &agent] {
        if (done) agent.wait(time, done);
    };
}

// The pointers are used only while the list is built; what is kept are the functions made by on().
std::vector<Done> each(const Widgets& targets, const std::function<void(UIBase&)>& step) {
    std::vector<Done> steps;
    for (UIBase* target : targets) steps.push_back(on(*target, step));
    return steps;
}

// The first `count` of a list in turn, then the others at once.
void listInTurn(RtAgent& agent, const Widgets& list, double interval, size_t count,
                const std::function<void(UIBase&)>& step, bool shown, Done done) {
    std::vector<Done> steps = each(list, step);
    steps.resize(std::min(count, steps.size()));
    // The others are wrapped around `done`, so they change together after the last turn and before
    // the caller hears of it. With a count of 3 and ten items, seven are set this way, even if the
    // caller gave no `done`. A count beyond the list leaves none over.
    for (size_t i = steps.size(); i < list.size(); ++i)
        done = finally(
            *list[i], [shown](UIBase& item) { item.setVisible(shown); }, std::move(done));
    inTurn(agent, steps, interval, done);
}

} // namespace

void listViewMoveIn(RtAgent& agent, const Widgets& list, double time, double interval, size_t count,
                    Done done) {
    // All are hidden first, or those still waiting for their turn would already stand in their
    // places. The fade shows each one again.
    for (UIBase* item : list) item->hide();
    auto step = [&agent, time](UIBase& item) {
        uiNodeFadeIn(agent, item, time / 2);
        uiNodeMoveFromDistance(agent, item, time, -640, 0);
    };
    listInTurn(agent, list, interval, count, step, true, std::move(done));
}

void listViewMoveOut(RtAgent& agent, const Widgets& list, double time, double interval, size_t count,
                     Done done) {
    // At the end of its step each item is hidden, back in its place and at full alpha, ready to be
    // shown again.
    auto step = [&agent, time](UIBase& item) {
        uiNodeFadeOut(agent, item, time);
        uiNodeMoveOutDistance(agent, item, time, 640, 0);
    };
    listInTurn(agent, list, interval, count, step, false, std::move(done));
}

void moveItemsFromDistance(RtAgent& agent, const Widgets& targets, double time, double dx, double dy,
                           Done done) {
    auto step = [=, &agent](UIBase& item) {
        item.show();
        uiNodeMoveFromDistance(agent, item, time, dx, dy);
    };
    // The starts are a third of the time apart, so up to three items are on their way together.
    inTurn(agent, each(targets, step), time / 3, done);
}

void moveItemsToDistance(RtAgent& agent, const Widgets& targets, double time, double dx, double dy,
                         Done done) {
    auto step = [=, &agent](UIBase& item) {
        item.show();
        // The signs are turned, so the same distance as in moveItemsFromDistance() carries on in
        // the same direction: with dx 640 items come in from the right and leave to the left. The
        // item is put back in its place just before it is hidden.
        uiNodeMoveOutDistance(agent, item, time, -dx, -dy, on(item, [](UIBase& widget) { widget.hide(); }));
    };
    // With three targets and a time of 0.6 the last one starts at 0.4 and arrives at 1.0; inTurn()
    // ends at 0.6, and the further wait brings `done` to 1.2.
    inTurn(agent, each(targets, step), time / 3, later(agent, time, std::move(done)));
}

void flashScreen(RtAgent& agent, double time, Done done) {
    auto white = the<Stages>().newBgColorStage();
    white->red = white->green = white->blue = 1;
    // It goes with the timer, which may end early.
    std::shared_ptr<void> shown(nullptr, [white](void*) {
        // The pointer is null, yet a shared_ptr with a deleter still calls it when the last copy
        // goes. That may be after the Stages are gone, so they are looked up and tested.
        if (auto* stages = App::current().find<Stages>()) stages->removeStage(*white);
    });
    agent.wait(time, [shown = std::move(shown), done = std::move(done)]() mutable {
        // The white stage is taken away first, so that `done` already finds the screen without it.
        shown.reset();
        if (done) done();
    });
}

void gravityDrop(RtAgent& agent, DisplayNode& node, double x, double y, double vx, double vy, double gy,
                 Done done) {
    // Both timers are shared because the callbacks need them before they are assigned. `fade`
    // holds first the wait of 0.2 s and then the fade itself, so one cancel stops whichever is
    // running.
    auto fade = std::make_shared<Timer>(), fall = std::make_shared<Timer>();
    *fade = agent.wait(0.2, on(node, [fade, &agent](DisplayNode& node) { *fade = fadeOut(agent, node, 2); }));
    auto place = on(node, [](DisplayNode& node, Point at) { node.setPosition(at.x, at.y); });
    *fall = agent.everyFrame(generateDropPositionWithGravity({node.y, {x, y}, {vx, vy}, gy}, place, [=] {
        fall->cancel();
        fade->cancel();
        if (done) done();
    }));
}

// How much of the time is for the way back from a point that lies past the goal.
static double timeBack(double time, double from, double past, double goal) {
    // From 0 past the goal 100 to 120, the way back is 20 of 120, a sixth of the time. The clamp
    // covers a goal that does not lie between the two, and equal points are caught before the
    // division.
    return from == past ? 0 : std::clamp((past - goal) / (past - from), 0.0, 1.0) * time;
}

void elasticityShow(RtAgent& agent, DisplayNode& node, double time, double x1, double y1, double x2,
                    double y2, Done done) {
    // The x way decides, and y only when x does not change. Both parts together take `time`.
    double back = x1 == x2 ? timeBack(time, y1, y2, node.y) : timeBack(time, x1, x2, node.x);
    // The goal is where the node stands at the call, captured before the first move displaces it.
    auto settle = [=, &agent, x = node.x, y = node.y](DisplayNode& node) {
        transition::moveTo(agent, node, back, x, y, done);
    };
    transition::move(agent, node, time - back, x1, y1, x2, y2, on(node, settle));
}

void elasticityScale(RtAgent& agent, DisplayNode& node, double time, double scalex1, double scaley1,
                     double scalex2, double scaley2, Done done) {
    // Only the x scale decides how the time is divided; y follows along.
    double back = timeBack(time, scalex1, scalex2, node.scalex);
    auto settle = [=, &agent, x = node.scalex, y = node.scaley](DisplayNode& node) {
        transition::scaleTo(agent, node, back, x, y, done);
    };
    scale(agent, node, time - back, scalex1, scaley1, scalex2, scaley2, on(node, settle));
}

void drop(RtAgent& agent, UIBase& target, double time, Done done) {
    target.show();
    double y = target.getPosition().y;
    // Settling comes on top of the time, so the whole takes 0.1 longer. At y 300 the widget goes
    // from -200 to 320 and then back to 300.
    auto settle = [=, &agent](UIBase& widget) { uiNodeMoveTo(agent, widget, 0.1, {}, y, done); };
    uiNodeMove(agent, target, time, {}, y - 500, {}, y + 20, on(target, settle));
}

// The reverse of drop(): a short swing of 20 the other way, then 500 off. At the end the widget is
// hidden and has its old y again, so drop() can follow and finds the right goal.
void packUp(RtAgent& agent, UIBase& target, double time, Done done) {
    double y = target.getPosition().y;
    auto back = [y](UIBase& widget) {
        widget.hide();
        widget.setPosition({}, y);
    };
    auto leave = [=, &agent](UIBase& widget) {
        uiNodeMoveTo(agent, widget, time, {}, y - 500, finally(widget, back, done));
    };
    uiNodeMoveTo(agent, target, 0.1, {}, y + 20, on(target, leave));
}

Scrolls::Scrolls(RtAgent& agent, const std::vector<Row>& rows) : agent_(agent, "scrolls") {
    Animation sheet = Animation::newWithPlist("res://image/kit.plist", 12);
    for (const Row& row : rows) {
        auto roll = newSpriteWith(*row.icon.getNode(), agent_, sheet, "scroll");
        // The widgets are held weakly and may go before the scrolls do; unroll() and rollUp() then
        // skip that paper. The roll is held firmly.
        papers_.push_back({row.bt.weak(), row.icon.weak(), row.font.weak(), roll});
        // Hidden from the start, since unroll() shows each part in its own time.
        for (UIBase* part : {&row.bt, &row.icon, &row.font}) part->hide();
    }
}

void Scrolls::scorllFlash(double time, Done done) {
    std::vector<Done> steps;
    for (const Paper& paper : papers_) steps.push_back([=, this] { unroll(paper, time); });
    // The papers overlap by half. With three papers and a time of 1 they start at 0, 0.5 and 1,
    // the last is finished at 2.2, and `done` comes at 2.5.
    inTurn(agent_, steps, time / 2, later(agent_, time, std::move(done)));
}

void Scrolls::scorllLeaveFlash(double time, Done done) {
    std::vector<Done> steps;
    // Each is put in front, so the papers roll up in reverse order, the last one first.
    for (const Paper& paper : papers_) steps.insert(steps.begin(), [=, this] { rollUp(paper, time); });
    inTurn(agent_, steps, time / 2, later(agent_, time, std::move(done)));
}

// How much of a paper is to be seen.
static auto range(UIBase& paper) {
    return on(paper, [](UIBase& widget, double part) {
        // The left edge stays and the right one moves: part 0 shows nothing, 0.5 reaches to the
        // middle at 0, and 1 shows the full width of 538.
        widget.getNode()->setScissor(Box{-269, -49, -269 + 538 * part, 49});
    });
}

void Scrolls::unroll(const Paper& paper, double time) {
    auto bt = paper.bt.lock(), icon = paper.icon.lock(), font = paper.font.lock();
    if (!bt || !icon || !font) return;
    uiNodeFadeIn(agent_, *icon, 0.1);
    paper.roll->show();
    // The roll sets out 0.1 before the paper begins to open, and both arrive together.
    transition::move(agent_, *paper.roll, time + 0.1, -100, 0, 488, 0, [roll = paper.roll] { roll->hide(); });
    agent_.wait(0.1, on(*bt, [=, this](UIBase& widget) {
                    widget.show();
                    transition::change(agent_, time, 0, 1, range(widget));
                }));
    // The text starts when the paper is half open. It grows a little too large and settles back to
    // 1 in another 0.1, so the whole lasts `time` + 0.2.
    agent_.wait(0.1 + time / 2, on(*font, [=, this](UIBase& widget) {
                    auto settle = [this](UIBase& text) { uiNodeScale(agent_, text, 0.1, 1.1, 1.1, 1, 1); };
                    widget.show();
                    uiNodeScale(agent_, widget, time / 2, 0, 0, 1.1, 1.1, on(widget, settle));
                }));
}

void Scrolls::rollUp(const Paper& paper, double time) {
    auto bt = paper.bt.lock(), icon = paper.icon.lock(), font = paper.font.lock();
    if (!bt || !icon || !font) return;
    auto shrink = [=, this](UIBase& text) { uiNodeScale(agent_, text, time / 2, 1, 1, 0, 0); };
    // The text jumps to 1.1 and eases back to 1 before it shrinks to nothing, the mirror of its
    // coming.
    uiNodeScale(agent_, *font, 0.1, 1.1, 1.1, 1, 1, on(*font, shrink));
    paper.roll->show();
    transition::move(agent_, *paper.roll, time, 523, 0, -100, 0, [roll = paper.roll] { roll->hide(); });
    transition::fadeOut(agent_, *icon, time);
    // The paper is hidden only when it has closed, so that the closing itself can be seen.
    transition::change(agent_, time, 1, 0, range(*bt), on(*bt, [](UIBase& widget) { widget.hide(); }));
}

} // namespace trailer
