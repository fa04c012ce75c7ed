/*
 * Shows three rings around a place on the table with a pale ball in their middle, and tells which
 * ring a distance falls in. Drawing and reckoning use the same table of radii, scaled by its
 * outermost entry. The clips are chained by callbacks: the ball comes before the rings and leaves
 * after them.
 */
#include "game/table/Action_halo.h"

#include <array>
#include <string>
#include <utility>

#include "shell/formula.h"
#include "shell/publicFuncs.h"

namespace {
constexpr std::array<double, Action_halo::ringCount> radii = {45, 65, 85}; // as they are drawn
}

Action_centerPoint::Action_centerPoint(UIBase& father, int ball)
    : GameAction("act_masterCenterPoint", father) {
    publicFuncs::createOneImgWithPlist(rtAgent, symbols["cont_masterCenterPoint"], "res://image/balls.plist",
                                       "small_" + std::to_string(ball) + ".png");
}

Action_halo::Action_halo(UIBase& father, Color color) : GameAction("act_masterMove", father) {
    for (int ring = 1; ring <= ringCount; ++ring) {
        const std::string number = std::to_string(ring);
        const std::string frame =
            (color == Color::blue ? "circle_blue_" : "circle_yellow_") + number + ".png";
        // Each ring is drawn twice from the same frame, and only this copy gets the blend mode.
        UIBase& glow = symbols["cont_masterMove_circle_glow_" + number];
        for (UIBase* place : {&symbols["cont_masterMove_circle_" + number], &glow})
            publicFuncs::createOneImgWithPlist(rtAgent, *place,
                                               "res://ani/asset/game/act/act_master_01.plist", frame);
        publicFuncs::setBlendMode(*glow.getNode());
    }
    centerPointAction = own<Action_centerPoint>(symbols["cont_masterMove_act_center"]);
}

// Tries the rings from the inside out, and an edge belongs to its ring. With a radius of 170 the
// limits are 90, 130 and 170, so a distance of 100 gives 2 and 171 gives 0.
int Action_halo::ringAt(double distance, double radius) {
    for (int ring = 1; ring <= ringCount; ++ring)
        if (distance <= radii[size_t(ring) - 1] * radius / radii.back()) return ring;
    return 0;
}

void Action_halo::appear(Point place, double radius, Done done) {
    const Point at = formula::table2ccs(place.x, place.y);
    setPosition(at.x, at.y);
    // A radius of 170 doubles the drawing, and the middle is then scaled by 0.5 to cancel that.
    // The radius must not be zero, since the next line divides by it.
    setScale(radius / radii.back());
    centerPointAction->setScale(radii.back() / radius); // a ball keeps its size
    centerPointAction->appear([this, done = std::move(done)] { play("masterMove_appear", std::move(done)); });
}

void Action_halo::disappear(Done done) {
    play("masterMove_disappear",
         [this, done = std::move(done)] { centerPointAction->disappear(std::move(done)); });
}

void Action_halo::moveHalo(Point place, double radius, Done done) {
    // The new place is set only once rings and ball have gone, so the halo doesn't jump in view.
    disappear([=, this] { appear(place, radius, done); });
}

void Action_halo::haloGlow(int ring, int count, Done done) {
    if (ring > 0) return timeline().repeatAction("masterMove_glow_" + std::to_string(ring), count, done);
    // Ring 0 has no glow, so whoever waits for the end is called at once.
    if (done) done();
}

void Action_halo::oneHaloDisappear(int ring) {
    if (ring > 0) play("masterMove_K_" + std::to_string(ring));
}
