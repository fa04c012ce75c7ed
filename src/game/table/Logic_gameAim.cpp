/*
 * Turns the sweep of a finger around the cue ball into a new aim, and lays out the lines, circles
 * and red point that show the shot. Touches become content pixels, pass the filter and reach turn,
 * which adds the swept angle, times a gain, to the rotation of the cue ball's node. Here only
 * setAim rotates that node, so a listener has to answer a new aim with setAim, or the next step
 * starts from the old rotation. Controls that use updateAimFactory share the same aim, filter and
 * last point.
 */
#include "game/table/Logic_gameAim.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "host/App.h"
#include "host/Display.h"
#include "physics/Table.h"
#include "session/Cache.h"
#include "shell/define.h"

using std::numbers::pi;

namespace {

Point contentOf(const ui::TouchEvent& touch) {
    return the<Display>().screenToContent({touch.x, touch.y});
}

Point operator-(Point a, Point b) {
    return {a.x - b.x, a.y - b.y};
}

} // namespace

// A sliding window: once full, it gives the mean and drops its oldest point, so the next point
// fills it again. If SAMP_CNT were 3, the first pass after begin would give nothing and the second
// a mean.
std::optional<Point> FingerFilter::pass(Point at) {
    points_.push_back(at);
    if (points_.size() < game_numerica::SAMP_CNT) return {};
    Point mean;
    for (Point point : points_) mean.x += point.x, mean.y += point.y;
    mean = {mean.x / double(points_.size()), mean.y / double(points_.size())};
    points_.erase(points_.begin());
    return mean;
}

Aim Aim::ofRotation(double rotation) {
    // The screen's y runs down and the aim's runs up, hence the minus: a rotation of pi/2 gives a
    // y of -ONE. Both parts are rounded up to whole numbers, so the length is only nearly ONE.
    return {int(std::ceil(std::cos(rotation) * ONE)), -int(std::ceil(std::sin(rotation) * ONE))};
}

Logic_gameAim::Logic_gameAim(RtAgent& owner, const gameui::Symbols& symbols)
    : agent_(owner, "aim"),
      symbols_(symbols),
      slideSpeed_([] {
          // Options 1 to 3 become indices 0 to 2, and others go to the nearest, so 7 takes the
          // third speed. It is read once, so a later change needs a new object.
          const int option = the<Cache>().getData("option")["slideSpeed"].integer(2);
          return game_numerica::slideSpeedList.at(size_t(std::clamp(option, 1, 3) - 1));
      }()),
      click_(the<Cache>().getData("option")["click"].flag()) {
    UIBase& area = node("slide_contentGame_aiming");
    ui::TouchNodePtr touch = ui::getOrRegisterNode(agent_, *area.getNode());
    touch->withShape(ui::Rect(area.getLocalRect()));
    // A cancelled finger still fires evTouchUp, with the aim as it stands, but its place no longer
    // turns anything.
    press_ = ui::FreePress(
        *touch,
        {.down = [this](auto& finger) { down(contentOf(finger)); },
         .move = [this](auto& finger) { move(contentOf(finger)); },
         .up = [this](auto& finger) { finger.cancelled() ? evTouchUp(aim_) : up(contentOf(finger)); }});
    constexpr double doubleTap = 0.3;
    // The callback has nothing to do; isEntering only asks whether this timer is still running.
    entering_ = agent_.wait(doubleTap, [] {});
}

UIBase& Logic_gameAim::node(const char* name) const {
    return symbols_[name];
}

void Logic_gameAim::setIsCanAiming(bool on) {
    isCanAiming_ = on;
    if (!on) press_.cancel(); // else an old touch would move the next turn's aim
}

void Logic_gameAim::down(Point at) {
    if (!isCanAiming_ || isEntering()) return press_.cancel();
    filter_.begin(at);
    // Both begin at the same point, but start_ stays put for the tap test while last_ follows the
    // smoothed finger.
    start_ = last_ = at;
    tap_ = false;
    evTouchDown(aim_);
}

void Logic_gameAim::move(Point at) {
    // Squares are compared, so the limit is 2 pixels: an offset of (1, 1) gives 2 and is a tap,
    // (2, 1) gives 5 and is not. A finger that comes back to its start counts as a tap again.
    tap_ = std::pow(at.x - start_.x, 2) + std::pow(at.y - start_.y, 2) <= 4;
    if (tap_) return;
    const Aim before = aim_;
    turn(at, [this](double distance) { return gain(distance) * slideSpeed_; });
    // A turn too small to change the rounded numbers stays silent.
    if (aim_ != before) evTouching(aim_);
}

void Logic_gameAim::up(Point at) {
    if (tap_ && click_) {
        const Point way = at - cueBall();
        if (std::hypot(way.x, way.y) > BALLR) // a tap on the ball itself points nowhere
            aim_ = Aim::ofRotation(std::atan2(way.y, way.x));
    } else {
        turn(at, [this](double distance) { return gain(distance) * slideSpeed_; });
    }
    evTouchUp(aim_);
}

Point Logic_gameAim::cueBall() const {
    // Goes through the screen so that the ball and the finger are in the same coordinates.
    return the<Display>().screenToContent(node("nod_contentGame_cueBall").getNode()->localToScreen({0, 0}));
}

double Logic_gameAim::gain(double distance) const {
    constexpr auto near = game_numerica::leftLimit, far = game_numerica::rightLimit;
    // Linear between the two limits and flat beyond them: halfway between the lengths, the share
    // is 0.5 and the gain the mean of both rates.
    const double share = std::clamp((distance - near.len) / (far.len - near.len), 0.0, 1.0);
    return near.rotateRadio + (far.rotateRadio - near.rotateRadio) * share;
}

bool Logic_gameAim::turn(Point to, const std::function<double(double)>& gain) {
    const std::optional<Point> smooth = filter_.pass(to);
    if (!smooth) return false;
    const Point center = cueBall(), from = last_ - center, now = *smooth - center;
    last_ = *smooth;
    const double lengths = std::hypot(from.x, from.y) * std::hypot(now.x, now.y);
    // An arm without length has no direction, and would make the division below one by zero.
    if ((from.x == now.x && from.y == now.y) || lengths == 0) return false;
    // The arc cosine gives the size of the angle but not its side, so the sign comes from the
    // cross product. From (1, 0) to (0, 1) it is 1, which is clockwise on the screen, the way
    // rotation grows.
    const double cross = from.x * now.y - from.y * now.x;
    // Rounding can push the cosine slightly past 1, where acos would give NaN.
    const double angle = std::acos(std::clamp((from.x * now.x + from.y * now.y) / lengths, -1.0, 1.0));
    const double sign = cross > 0 ? 1 : cross < 0 ? -1 : 0;
    const double delta = sign * angle * gain(std::hypot(now.x, now.y));
    double rotation = std::fmod(node("nod_contentGame_cueBall").getNode()->rotation + delta, 2 * pi);
    // The remainder keeps the sign of the sum, so -0.5 has to be lifted to about 5.78.
    if (rotation < 0) rotation += 2 * pi;
    aim_ = Aim::ofRotation(rotation);
    return true;
}

Logic_gameAim::Factory Logic_gameAim::updateAimFactory(double ratio) {
    // These don't look at isCanAiming_ and fire no evTouchDown, so the control that uses them
    // decides when it may turn. They hold a pointer to this object and must not be called after
    // its end.
    return {.touchDownFunc =
                [this](const ui::TouchEvent& finger) {
                    last_ = contentOf(finger);
                    filter_.begin(last_);
                },
            .touchingFunc =
                [this, ratio](const ui::TouchEvent& finger) {
                    if (turn(contentOf(finger), [ratio](double) { return ratio; })) evTouching(aim_);
                },
            .touchUpFunc = [this](const ui::TouchEvent&) { evTouchUp(aim_); }};
}

void Logic_gameAim::show() {
    node("nod_contentGame_aiming_1").show();
}
void Logic_gameAim::hide() {
    node("nod_contentGame_aiming_1").hide();
}

void Logic_gameAim::showLines(bool on) {
    for (const char* name :
         {"spi_contentGame_circle_1", "s9_contentGame_line_1", "s9_contentGame_line_mask_1",
          "nod_contentGame_aiming_2", "s9_contentGame_line_3", "spi_contentGame_redpoint"})
        node(name).setVisible(on);
}

void Logic_gameAim::setLineWidth(double height) {
    for (const char* name : {"s9_contentGame_line_1", "s9_contentGame_line_2", "s9_contentGame_line_3"})
        node(name).setSize({}, height);
}

void Logic_gameAim::setAim(Point cueBall, Aim aim, double length) {
    aim_ = aim; // from here a finger turns it
    // Undoes the flip of y in ofRotation: an aim of (0, -ONE) gives pi/2.
    const double angle = std::atan2(-aim.y, aim.x);
    for (const char* name :
         {"nod_contentGame_cueBall", "s9_contentGame_line_1", "s9_contentGame_line_mask_1"}) {
        node(name).setPosition(cueBall.x, cueBall.y);
        node(name).setRotation(angle);
    }
    node("s9_contentGame_line_1").setSize(length, {});
    node("s9_contentGame_line_mask_1").setSize(length, {});
}

void Logic_gameAim::setTarget(Point contact, double angle, double length) {
    node("nod_contentGame_aiming_2").setPosition(contact.x, contact.y);
    node("nod_contentGame_aiming_2").setRotation(angle);
    node("s9_contentGame_line_2").setSize(length, {});
    node("s9_contentGame_line_mask_2").setSize(length, {});
    node("spi_contentGame_redpoint").setPosition(contact.x, contact.y);
    node("spi_contentGame_circle_1").setPosition(contact.x, contact.y);
}

void Logic_gameAim::setObject(Point ball, double angle, double length) {
    node("s9_contentGame_line_3").setPosition(ball.x, ball.y);
    node("s9_contentGame_line_3").setRotation(angle);
    node("s9_contentGame_line_3").setSize(length, {});
}

void Logic_gameAim::setRedPoint(std::optional<double> cut) {
    // Without a cut the point is hidden, as it is from 1 degree up; 0.4 shows it.
    node("spi_contentGame_redpoint").setVisible(cut && *cut < 1);
}

void Logic_gameAim::setObjetBallCircle(bool isLegal) {
    node("spi_contentGame_circle_1").setVisible(isLegal);
    node("spi_contentGame_circle_2").setVisible(isLegal);
    node("spi_contentGame_circle_3").setVisible(!isLegal);
    // Only the illegal case touches the lines; going back to a legal ball needs its own call to
    // show them.
    if (!isLegal) setCueAndTargetLine(false);
}

void Logic_gameAim::setCueAndTargetLine(bool hasTarget) {
    for (const char* name : {"s9_contentGame_line_2", "s9_contentGame_line_mask_2", "s9_contentGame_line_3"})
        node(name).setVisible(hasTarget);
    // Showing the lines leaves the point as it was, since setRedPoint decides on it. Called after
    // this, that method can bring the point back.
    if (!hasTarget) node("spi_contentGame_redpoint").hide();
}
