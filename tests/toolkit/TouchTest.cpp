/*
 * Plays fingers and keys against nodes on a stage and compares the story they tell with the
 * expected one, order included. square() makes a node and gives it listeners that append to the
 * story, each test switches on what its nodes catch, and told() hands the story out and empties
 * it. Input goes through press, drag, release and tap, or straight into input followed by frame().
 * Filters, agents and stages decide who may take a touch, and the tests check that taking them
 * away gives the touch back.
 */
#include "toolkit/ui/Node.h"

#include <cmath>

#include "support/ScreenTest.h"
#include "toolkit/Toolkit.h"
#include "toolkit/ui/FreePress.h"
#include "toolkit/ui/TouchDispatcher.h"
#include "toolkit/ui/keys.h"

using ui::Rect;

// Squares on a stage, each telling what happens to it: "a.tap b.begin ...".
struct TouchTest : ScreenTest {
    RtAgent agent{loop.root()};
    Stage2D stage;
    std::string story;

    TouchTest() { addToolkit(app); }

    // Answers what happened since the last call.
    std::string told() { return std::exchange(story, {}); }

    // 100 by 100 around (x, y) of its parent.
    DisplayNode& square(const std::string& name, double x, double y, DisplayNode* parent = nullptr) {
        auto node = (parent ? parent : &stage.root())->add<DisplayNode>();
        node->setPosition(x, y);
        // Registered with the agent of the fixture. Tests that need a node to go earlier register
        // it with a child agent.
        ui::Node& touch = *ui::getOrRegisterNode(agent, *node);
        touch.withShape(Rect::newWithSize(100, 100));
        // The name is copied into both lambdas because the listeners outlive this call. They take
        // any arguments, since the events pass different ones.
        auto tell = [this, name](const char* what) {
            return [this, name, what](auto&&...) { story += name + "." + what + " "; };
        };
        // Listening is not catching: a square with catchTap alone tells "a.tap" but no "a.down",
        // until catchTouch is called too.
        touch.evTapped.always(tell("tap"));
        touch.evTouchDown.always(tell("down"));
        touch.evTouchUp.always(tell("up"));
        touch.evExcluded.always(tell("excluded"));
        touch.evHolded.always(tell("hold"));
        touch.evDragBegin.always(tell("begin"));
        touch.evDragEnd.always(tell("end"));
        return *node;
    }
    // Only for nodes that are registered and still alive, as lock() gives null for an expired
    // pointer.
    static ui::Node& touchOf(DisplayNode& node) { return *node._ui.lock(); }
};

TEST_F(TouchTest, theLatestAndDeepestTakesTheTap) {
    // a covers x from 150 to 250, b from 170 to 270 and inner from 200 to 300. So 190 hits a and
    // b, 260 hits b and inner, and 155 only a.
    DisplayNode& a = square("a", 200, 200);
    DisplayNode& b = square("b", 220, 200);
    DisplayNode& inner = square("inner", 30, 0, &b);
    for (DisplayNode* node : {&a, &b, &inner}) touchOf(*node).catchTap();
    a.setZ(-1); // in front: drawing plays no part

    tap(190, 200);
    EXPECT_EQ(told(), "b.tap ");
    tap(260, 200);
    EXPECT_EQ(told(), "inner.tap ");
    tap(155, 200);
    EXPECT_EQ(told(), "a.tap ");
    tap(500, 500);
    EXPECT_EQ(told(), "");
}

TEST_F(TouchTest, aTapNeedsTheReleaseInside) {
    touchOf(square("a", 200, 200)).catchTap();
    press(160, 200);
    // Leaving the square does not end the tap, as only the place of the release counts: 250 is
    // still inside, 251 is not.
    drag(400, 200);
    drag(240, 200);
    release(250, 200); // on the edge
    EXPECT_EQ(told(), "a.tap ");
    press(200, 200);
    release(251, 200);
    EXPECT_EQ(told(), "");
}

TEST_F(TouchTest, whatIsHiddenDisabledOrCutTakesItsSubtreeAlong) {
    DisplayNode& a = square("a", 200, 200);
    DisplayNode& inner = square("inner", 100, 0, &a); // outside the shape of its father
    touchOf(inner).catchTap();
    tap(300, 200);
    EXPECT_EQ(told(), "inner.tap ");

    // Hiding, disabling and cutting are tried one after the other, each undone before the next,
    // and the story is read once for all three.
    a.hide();
    tap(300, 200);
    a.show();
    touchOf(a).disable();
    tap(300, 200);
    touchOf(a).enable();
    // The scissor covers a itself, 150 to 250, so inner at 300 is cut off. Reverted, it lets
    // through just what lies outside.
    touchOf(a).withScissor(Rect::newWithSize(100, 100));
    tap(300, 200);
    EXPECT_EQ(told(), "");
    touchOf(a).scissor()->revert = true;
    tap(300, 200);
    EXPECT_EQ(told(), "inner.tap ");
}

TEST_F(TouchTest, aDragSilencesEverybodyElse) {
    DisplayNode& a = square("a", 200, 200);
    DisplayNode& b = square("b", 0, 0, &a);
    touchOf(a).catchDrag();
    touchOf(b).catchTap().catchTouch();
    press(200, 200);
    // Both ways are added up: 6 + 7 = 13 begins nothing, 7 + 7 = 14 begins the drag.
    drag(206, 207); // 13 is not enough
    EXPECT_EQ(told(), "b.down ");
    drag(207, 207);
    // The inner node loses its touch first, and only then does the drag begin.
    EXPECT_EQ(told(), "b.up b.excluded a.begin ");
    release(207, 207);
    EXPECT_EQ(told(), "a.end ");

    // Now both could be dragged, and the deeper one wins; a hears nothing of it.
    touchOf(b).catchDrag();
    press(200, 200);
    drag(230, 200);
    release(230, 200);
    EXPECT_EQ(told(), "b.down b.up b.excluded b.begin b.end ");
}

TEST_F(TouchTest, aRestingFingerHolds) {
    touchOf(square("a", 200, 200)).catchTap().catchHold();
    press(200, 200);
    drag(203, 202);
    // The hold comes between 0.45 and 0.55 seconds. Once it has come, the release is no tap any
    // more.
    play(0.45);
    EXPECT_EQ(told(), "");
    play(0.1);
    release(200, 200);
    EXPECT_EQ(told(), "a.hold ");

    press(200, 200);
    // 3 + 3 = 6 pixels are too far for a hold, where 3 + 2 = 5 were not, but too few to spoil the
    // tap.
    drag(203, 203);
    play(1);
    release(200, 200);
    EXPECT_EQ(told(), "a.tap ") << "it has moved six pixels";
}

TEST_F(TouchTest, aTouchSpeaksEveryFrame) {
    ui::Node& node = touchOf(square("a", 200, 200)).catchTouch();
    int touching = 0;
    double speed = 0;
    node.evTouching.always([&](DisplayNode&, ui::TouchEvent& touch) {
        ++touching;
        speed = touch.vx;
    });
    press(200, 200);
    // Counted from here, since the press itself may already have spoken. A tenth of a second is
    // six frames.
    int before = touching;
    play(0.1);
    EXPECT_EQ(touching - before, 6);
    drag(210, 200);
    // 10 pixels within one frame of 1/60 second make 600 a second.
    EXPECT_NEAR(speed, 600, 1e-6);
}

TEST_F(TouchTest, aTapMayRemoveItsOwnScreen) {
    DisplayNode& screen = square("screen", 200, 200);
    DisplayNode& button = square("button", 0, 0, &screen);
    touchOf(screen).catchTouch();
    touchOf(button).catchTap().catchTouch();
    // Added after the listener of square(), so "button.tap" is told before the nodes go. No "up"
    // follows for either of them.
    touchOf(button).evTapped.always([&](DisplayNode&, const ui::Tap&) {
        touchOf(screen).remove();
        screen.remove();
    });
    tap(200, 200);
    EXPECT_EQ(told(), "button.down screen.down button.tap ");
    tap(200, 200);
    EXPECT_EQ(told(), "");
}

TEST_F(TouchTest, aLostReleaseEndsTheOldTouchWithoutATap) {
    DisplayNode& a = square("a", 200, 200);
    touchOf(a).catchTap().catchTouch();
    press(200, 200);
    // A second press of the same finger closes the first touch: it gets its "up", but no tap.
    press(200, 200);
    EXPECT_EQ(told(), "a.down a.up a.down ");
    release(200, 200);
    EXPECT_EQ(told(), "a.tap a.up ");
    touchOf(a).catchDrag();
    press(200, 200);
    drag(240, 200);
    // Throws away the beginning of the drag. The node had its "up" when the drag began, so only
    // "end" is left for the next press to bring.
    told();
    press(200, 200);
    EXPECT_EQ(told(), "a.end a.down ");
}

// A call comes in the middle of a pull. Some systems end the finger before they tell, others leave it down.
TEST_F(TouchTest, aFingerThatTheSystemTakesAwayTapsNothing) {
    touchOf(square("a", 200, 200)).catchTap().catchTouch();
    for (bool isEnded : {false, true}) {
        press(200, 200);
        // No frame runs between the release and the cancelling, so the release is still waiting
        // when the touches are cancelled, and must not turn into a tap.
        if (isEnded) input.touch(TouchKind::up, 200, 200);
        input.cancelTouches();
        frame();
        EXPECT_EQ(told(), "a.down a.up ");
        drag(210, 200);
        release(210, 200);
        EXPECT_EQ(told(), "");
    }
}

TEST_F(TouchTest, theFilterLetsOnlyItsNodesTakeTouches) {
    DisplayNode& a = square("a", 200, 200);
    DisplayNode& b = square("b", 400, 200);
    touchOf(a).catchTap();
    touchOf(b).catchTap().catchTouch();
    // The filter works as long as its listener lives. Assigning a new one replaces it, and
    // remove() opens the input again.
    Listener lock = ui::filter({b._ui.lock()});
    tap(200, 200);
    tap(400, 200);
    EXPECT_EQ(told(), "b.down b.tap b.up ");

    lock = ui::filter({});
    tap(400, 200);
    EXPECT_EQ(told(), "") << "the refused tap ends the touch for whoever comes after it";
    touchOf(b).stopCatchTap();
    tap(400, 200);
    EXPECT_EQ(told(), "b.down b.up ") << "raw presses are still heard";
    touchOf(a).stopCatchTap().catchDrag();
    press(200, 200);
    // Far enough to begin the drag, yet under the empty filter "a.end" never comes.
    drag(250, 200);
    release(250, 200);
    EXPECT_EQ(told(), "a.begin ") << "a drag begins, but nothing comes of it";
    touchOf(a).stopCatchDrag().catchTap();
    lock.remove();
    tap(200, 200);
    EXPECT_EQ(told(), "a.tap ");
}

TEST_F(TouchTest, onlyTheFirstFingerCountsAtFirst) {
    touchOf(square("a", 200, 200)).catchTap();
    // The last argument is the finger. Down and up both arrive before the one frame, which still
    // makes a tap once that finger is admitted.
    input.touch(TouchKind::down, 200, 200, 2);
    input.touch(TouchKind::up, 200, 200, 2);
    frame();
    EXPECT_EQ(told(), "");
    ui::setMaxTouchPoint(2);
    input.touch(TouchKind::down, 200, 200, 2);
    input.touch(TouchKind::up, 200, 200, 2);
    frame();
    EXPECT_EQ(told(), "a.tap ");
}

TEST_F(TouchTest, aLaterStageWinsUntilItsAgentEnds) {
    DisplayNode& a = square("a", 200, 200);
    touchOf(a).catchTap();
    RtAgent dialog(agent);
    Stage2D above;
    auto node = above.add();
    node->setPosition(200, 200);
    // The point (200, 150) is exactly 50 away and does not belong to the circle, but it does
    // belong to the square behind, whose edge counts.
    ui::getOrRegisterNode(dialog, *node)->withShape(ui::Circle(50)).catchTap();
    tap(200, 200);
    EXPECT_EQ(told(), "");
    tap(200, 150); // the rim belongs to nobody
    EXPECT_EQ(told(), "a.tap ");
    touchOf(a).catchTouch();
    tap(200, 200);
    EXPECT_EQ(told(), "a.down a.up ") << "whoever only listens is told of every press";
    touchOf(a).stopCatchTouch().catchDrag().catchHold();
    press(200, 200);
    play(1);
    drag(230, 200);
    release(230, 200);
    EXPECT_EQ(told(), "") << "what lies behind is neither held nor dragged";
    touchOf(a).stopCatchDrag().stopCatchHold();
    // Removing the agent is enough: the stage and its node still exist, but they take no more
    // touches.
    dialog.remove();
    tap(200, 200);
    EXPECT_EQ(told(), "a.tap ");
}

TEST_F(TouchTest, aTapAnywhereComesBeforeEverything) {
    touchOf(square("a", 200, 200)).catchTap();
    RtAgent screen(agent);
    // Registered twice, but a tap is answered once: the one that takes it leaves nothing for the
    // other.
    for (int i = 0; i < 2; ++i) ui::tapAnywhere(screen, [this] { story += "anywhere "; });
    tap(200, 200);
    EXPECT_EQ(told(), "anywhere ");
    screen.remove(); // and the other one with it
    tap(200, 200);
    EXPECT_EQ(told(), "a.tap ");
}

TEST_F(TouchTest, whatIsDraggedCanBeDropped) {
    DisplayNode& ball = square("ball", 200, 200);
    DisplayNode& hole = square("hole", 400, 200);
    touchOf(ball).catchDrag();
    ui::Node& target = touchOf(hole).catchDrop();
    auto tell = [this](const char* what) {
        return [this, what](ui::Node&, ui::DragEvent&) { story += std::string(what) + " "; };
    };
    target.evDropOverBegin.always(tell("over"));
    target.evDropOverEnd.always(tell("left"));
    target.evDropped.always(tell("dropped"));
    // The stage has to be listed here for its nodes to be considered as places to drop on.
    ui::needDropsNode().push_back(stage._ui.lock());
    press(200, 200);
    drag(400, 200);
    drag(300, 200);
    drag(400, 200);
    release(400, 200);
    // On release the dragged node ends first, then the target is left, and only then is it told of
    // the drop.
    EXPECT_EQ(told(), "ball.begin over left over ball.end left dropped ");
}

TEST_F(TouchTest, aKeyIsHeldUntilItsRelease) {
    auto watch = [this](RtAgent& owner, const std::string& name) {
        auto key = ui::registerKey(owner, "Left");
        auto tell = [this, name](const char* what) {
            return [this, name, what](auto&&...) { story += name + "." + what + " "; };
        };
        key->evKeyDown.always(tell("down"));
        // Writes the time held as a number of frames: "12" below is one frame and then two.
        key->evKeyHolding.always(
            [this](double time, double) { story += std::to_string(std::lround(time * 60)); });
        key->evKeyUp.always(tell(" up"));
        key->evStopHolding.always(tell("stop"));
    };
    auto send = [this](bool down) {
        input.key("Left", down);
        frame();
    };
    watch(agent, "a");
    send(true);
    send(true); // the keyboard repeats
    frame();
    send(false);
    EXPECT_EQ(told(), "a.down 12a. up a.stop ");

    send(true);
    // The new watcher takes over a key that is already down. The old one gets no "up", and does
    // not get the key back during this press either.
    RtAgent dialog(agent);
    watch(dialog, "b");
    frame();
    send(true);
    EXPECT_EQ(told(), "a.down b.down ") << "the latest takes the key over";
    dialog.remove();
    send(false);
    EXPECT_EQ(told(), "");
}

TEST_F(TouchTest, aFinerScreenTakesNoTapsAway) {
    // With half the content on the same view, one pixel of the game is two of the screen: the
    // square at 100 is touched at 200, and 32 on the screen are 16 in the game, enough for a drag.
    display.setContent(display.view().w / 2, display.view().h / 2);
    touchOf(square("a", 100, 100)).catchTap().catchDrag();
    press(200, 200);
    drag(216, 200); // 8 of the game's pixels
    release(216, 200);
    EXPECT_EQ(told(), "a.tap ");
    press(200, 200);
    drag(232, 200);
    release(232, 200);
    EXPECT_EQ(told(), "a.begin a.end ");
}

TEST_F(TouchTest, whatWaitsBesideTheContentIsNotTapped) {
    touchOf(square("a", 700, 200)).catchTap();
    tap(700, 200);
    EXPECT_EQ(told(), "a.tap ");
    display.setContent(640, 640); // in the middle of 1136
    // The content now begins at (1136 - 640) / 2 = 248, so the square lies at 700 + 248 = 948,
    // beyond the content's end at 888.
    tap(948, 200);
    EXPECT_EQ(told(), "");
}

TEST_F(TouchTest, aLockEndsTheTapsOfFingersThatAreDown) {
    DisplayNode& a = square("a", 200, 200);
    DisplayNode& b = square("b", 400, 200);
    touchOf(a).catchTap().catchDrag();
    touchOf(b).catchTap();
    // The release happens under the lock, which goes when the lambda returns. Each call thus locks
    // the input just for the end of one touch.
    auto lockAt = [&](double x, double y) {
        Listener lock = ui::filter({b._ui.lock()});
        release(x, y);
    };
    press(200, 200);
    lockAt(200, 200);
    EXPECT_EQ(told(), "");
    press(200, 200);
    drag(230, 200);
    lockAt(230, 200);
    EXPECT_EQ(told(), "a.begin a.end ") << "a drag goes on";
    press(400, 200);
    lockAt(400, 200);
    EXPECT_EQ(told(), "b.tap ") << "it is free";
    tap(200, 200);
    EXPECT_EQ(told(), "a.tap ");
}

// Somebody taps while the input is locked, on what lies over something else that could be tapped.
TEST_F(TouchTest, whatActsOnAPressLivesOnAfterALock) {
    touchOf(square("below", 200, 200)).catchTap();
    int presses = 0;
    ui::FreePress press_(touchOf(square("above", 200, 200)), {.down = [&](auto&) { ++presses; }});
    Listener lock = ui::filter({});
    tap(200, 200);
    lock.remove();
    tap(200, 200);
    // Both presses count, the one during the lock and the one after it.
    EXPECT_EQ(presses, 2);
}

TEST_F(TouchTest, whatActsOnAPressHearsOnlyFreeOnes) {
    DisplayNode& aim = square("aim", 200, 200);
    std::string heard;
    auto tell = [&](const char* what) { return [&heard, what](ui::TouchEvent&) { heard += what; }; };
    ui::FreePress press_(touchOf(aim), {.down = tell("down "), .up = tell("up ")});
    tap(200, 200);
    EXPECT_EQ(std::exchange(heard, {}), "down up ");

    Stage2D above;
    auto dialog = above.add();
    // The dialog lies at the origin and covers 0 to 400, so it takes the press at (200, 200) and
    // aim hears neither "down" nor "up".
    ui::getOrRegisterNode(agent, *dialog)->withShape(Rect({0, 0, 400, 400})).catchTap();
    tap(200, 200);
    EXPECT_EQ(heard, "");

    dialog->remove();
    press(200, 200);
    // Drops the running press without an "up". The next tap is heard in full again.
    press_.cancel(); // the turn is over
    release(200, 200);
    tap(200, 200);
    EXPECT_EQ(std::exchange(heard, {}), "down down up ");

    // The bar lies exactly over aim, and the press is free for the upper one only.
    ui::FreePress bar_(touchOf(square("bar", 200, 200)), {.down = tell("bar ")});
    tap(200, 200);
    EXPECT_EQ(heard, "bar ");
}
