#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "toolkit/effects/transition.h"

class Sprite;
namespace gameui {
class Label;
class LoadingBar;
} // namespace gameui

// Ready-made tweens and effects, for widgets ("uiNode...") and display nodes. An absent number is what the
// target has at the call. `done` comes last, when the target is as it will stay.
namespace trailer {

using transition::Done;
using transition::Interpolation;
using transition::Maybe;

// Widgets that change their place. After "Out" they are back where they were.
Timer uiNodeMove(RtAgent& agent, UIBase& target, double time, Maybe x0, Maybe y0, Maybe x1, Maybe y1,
                 Done done = {});
Timer uiNodeMoveTo(RtAgent& agent, UIBase& target, double time, Maybe x1, Maybe y1, Done done = {});
Timer uiNodeMoveFrom(RtAgent& agent, UIBase& target, double time, Maybe x0, Maybe y0, Done done = {});
Timer uiNodeMoveOut(RtAgent& agent, UIBase& target, double time, Maybe x1, Maybe y1, Done done = {});
Timer uiNodeMoveToDistance(RtAgent& agent, UIBase& target, double time, double dx, double dy, Done done = {});
Timer uiNodeMoveFromDistance(RtAgent& agent, UIBase& target, double time, double dx, double dy,
                             Done done = {});
Timer uiNodeMoveOutDistance(RtAgent& agent, UIBase& target, double time, double dx, double dy,
                            Done done = {});
Timer uiNodeAppearMoveIn(RtAgent& agent, UIBase& target, double time, Maybe x, Maybe y, Done done = {});

Timer uiNodeScale(RtAgent& agent, UIBase& target, double time, double fromscalex, double fromscaley,
                  double scalex, double scaley, Done done = {},
                  Interpolation inter = transition::linearInter);
Timer uiNodeScaleIn(RtAgent& agent, UIBase& target, double time, double scalex, double scaley,
                    Done done = {});

// A widget that faded out is hidden, and whole again when it is shown.
Timer uiNodeFadeIn(RtAgent& agent, UIBase& target, double time, Done done = {});
Timer uiNodeFadeOut(RtAgent& agent, UIBase& target, double time, Done done = {});
// Between natural size and another one.
Timer uiNodeAppearIn(RtAgent& agent, UIBase& target, double time, double scalex, double scaley,
                     Done done = {});
Timer uiNodeAppearOut(RtAgent& agent, UIBase& target, double time, double scalex, double scaley,
                      Done done = {});
Timer uiNodeAppearOutFrom(RtAgent& agent, UIBase& target, double time, double scalex, double scaley,
                          double alpha, Done done = {});

// To `speed` times `time` radians.
Timer uiNodeRotation(RtAgent& agent, UIBase& target, double time = 65535, double speed = 1);
Timer uiNoderotationFrom(RtAgent& agent, UIBase& target, double time, double from, Done done = {});

// The same for display nodes.
Timer moveDistance(RtAgent& agent, DisplayNode& target, double time, double dx, double dy, Done done = {});
Timer moveFromDistance(RtAgent& agent, DisplayNode& target, double time, double dx, double dy,
                       Done done = {});
Timer appearMoveIn(RtAgent& agent, DisplayNode& target, double time, Maybe x, Maybe y, Done done = {});
Timer appearMoveOutFromDistance(RtAgent& agent, DisplayNode& target, double time, double dx, double dy,
                                Done done = {}); // against the distance
Timer appearIn(RtAgent& agent, DisplayNode& target, double time, double scalex, double scaley,
               Done done = {});
Timer appearOut(RtAgent& agent, DisplayNode& target, double time, double scalex, double scaley,
                Done done = {}); // fades in
Timer appearalphaOut(RtAgent& agent, DisplayNode& target, double time, double scalex, double scaley,
                     Done done = {});
Timer scale(RtAgent& agent, DisplayNode& target, double time, Maybe scalex, Maybe scaley, Maybe scaleDesx,
            Maybe scaleDesy, Done done = {});
Timer scaleOut(RtAgent& agent, DisplayNode& target, double time, double scalex = 3, Maybe scaley = {},
               Done done = {});
Timer scaleIn(RtAgent& agent, DisplayNode& target, double time, double scalex = 0, Maybe scaley = {},
              Done done = {});
Timer fadeIn(RtAgent& agent, DisplayNode& target, double time, Done done = {});
Timer fadeOut(RtAgent& agent, DisplayNode& target, double time, Done done = {});             // and hidden
Timer flash(RtAgent& agent, DisplayNode& target, double time, Done done = {});               // three times
Timer light(RtAgent& agent, DisplayNode& target, double time, double light, Done done = {}); // to normal
Timer rotation(RtAgent& agent, DisplayNode& target, double time = 65535, double speed = 1);
// A card that shows its other side.
void turnOverX(RtAgent& agent, DisplayNode& front, DisplayNode& back, double time, Done done = {});

// Numbers that count.
Timer barProgress(RtAgent& agent, gameui::LoadingBar& target, double time, Maybe from, double to,
                  Done done = {}, Interpolation inter = transition::linearInter);
Timer changeBarNumber(RtAgent& agent, gameui::LoadingBar& target, double time, Maybe from, double to,
                      Done done = {}); // by whole numbers
Timer changeTextNumber(RtAgent& agent, gameui::Label& target, double time, double from, double to,
                       double step = 1, Done done = {});

// What goes on until it is cancelled, which sets the target right again.
struct Effect {
    Timer timer;
    Done restore{};
    void cancel();
};
Effect uiNodeBreath(RtAgent& agent, UIBase& target, double time);
Effect breathScale(RtAgent& agent, DisplayNode& target, double time, double amplitude);
Effect breathAlpha(RtAgent& agent, DisplayNode& target, double time, double amplitude);
// Two texts, or two functions called every frame, that take turns.
Effect uiNodeChangeText(RtAgent& agent, gameui::Label& target, const std::string& textA,
                        const std::string& textB, double time);
Effect breathWithFunctionAB(RtAgent& agent, DisplayNode& target, Done funcA, Done funcB, double time);
// Every `interval` seconds.
Effect shakeInterval(RtAgent& agent, UIBase& target, double interval, double shakeTime, int shakeTimes,
                     double amplitude);

// Whole lists, one widget after another. Items beyond `count` come and go at once.
using Widgets = std::vector<UIBase*>;
void listViewMoveIn(RtAgent& agent, const Widgets& list, double time, double interval, size_t count,
                    Done done = {});
void listViewMoveOut(RtAgent& agent, const Widgets& list, double time, double interval, size_t count,
                     Done done = {});
void moveItemsFromDistance(RtAgent& agent, const Widgets& targets, double time, double dx, double dy,
                           Done done = {});
void moveItemsToDistance(RtAgent& agent, const Widgets& targets, double time, double dx, double dy,
                         Done done = {});

void flashScreen(RtAgent& agent, double time, Done done = {});
// Falls to where the node stands, bounces there and fades.
void gravityDrop(RtAgent& agent, DisplayNode& node, double x, double y, double vx, double vy, double gy,
                 Done done = {});
// From the first point past the node's own place to the second, and back to it; likewise for its scale.
void elasticityShow(RtAgent& agent, DisplayNode& node, double time, double x1, double y1, double x2,
                    double y2, Done done = {});
void elasticityScale(RtAgent& agent, DisplayNode& node, double time, double scalex1, double scaley1,
                     double scalex2, double scaley2, Done done = {});
// From above the screen, and back up there.
void drop(RtAgent& agent, UIBase& target, double time, Done done = {});
void packUp(RtAgent& agent, UIBase& target, double time, Done done = {});

// Rows of 538 x 98 that unroll like paper, one after another, and roll up again from the last to the first.
class Scrolls {
public:
    struct Row {
        UIBase &bt, &icon, &font; // the paper, what lies at its left end, and what is written on it
    };
    Scrolls(RtAgent& agent, const std::vector<Row>& rows);
    void scorllFlash(double time, Done done = {});
    void scorllLeaveFlash(double time, Done done = {});

private:
    struct Paper {
        std::weak_ptr<UIBase> bt, icon, font;
        std::shared_ptr<Sprite> roll;
    };
    void unroll(const Paper& paper, double time);
    void rollUp(const Paper& paper, double time);
    RtAgent agent_;
    std::vector<Paper> papers_;
};

} // namespace trailer
