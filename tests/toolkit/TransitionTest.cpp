/*
 * Checks what transitions do to a node and to their callbacks as frames go by. Each test starts
 * one on the fixture's agent, drives the clock with play or frame, and reads the node or the
 * counter that the end callback raises. A starting value applies at once, before any frame.
 */
#include "toolkit/effects/transition.h"

#include "support/AppTest.h"

struct TransitionTest : AppTest {
    RtAgent agent{loop.root()};
    std::shared_ptr<DisplayNode> node = std::make_shared<DisplayNode>();
    int ends = 0;
    std::function<void()> end = [this] { ++ends; };
};

TEST_F(TransitionTest, progressRunsFromZeroToExactlyOne) {
    std::vector<double> seen;
    transition::timePeriod(
        agent, 0.1, [&](double x) { seen.push_back(x); }, end);
    EXPECT_EQ(seen, std::vector{0.0});
    play(1);
    // Six frames of a sixtieth fill 0.1 seconds; the value at the start makes seven, and the
    // fourth is 3/6.
    ASSERT_EQ(seen.size(), 7u);
    EXPECT_NEAR(seen[3], 0.5, 1e-9);
    EXPECT_EQ(seen.back(), 1);
    EXPECT_EQ(ends, 1);

    seen.clear();
    transition::timePeriod(
        agent, 0, [&](double x) { seen.push_back(x); }, end);
    frame();
    EXPECT_EQ(seen, (std::vector{0.0, 1.0}));
    EXPECT_EQ(ends, 2);
}

TEST_F(TransitionTest, absentEndsAreWhatTheTargetHas) {
    node->setPosition(10, 20);
    transition::moveTo(agent, *node, 0.5, 110, {}, end);
    play(0.25);
    EXPECT_NEAR(node->x, 60, 1e-6);
    EXPECT_EQ(node->y, 20);
    play(0.25);
    EXPECT_EQ(node->x, 110);
    transition::moveFromDelta(agent, *node, 0.5, -30, 0);
    EXPECT_EQ(node->x, 80);
}

TEST_F(TransitionTest, endsEarlyWithoutItsCallback) {
    Timer fade = transition::fadeOut(agent, *node, 1, end);
    play(0.5);
    fade.cancel();
    play(1);
    EXPECT_NEAR(node->color.a, 0.5, 1e-6);
    transition::fadeIn(agent, *node, 1, end);
    EXPECT_EQ(node->color.a, 0);
    // Removing the agent has to silence its transitions just as cancelling the timer does.
    agent.remove();
    play(2);
    EXPECT_EQ(ends, 0);
}

TEST_F(TransitionTest, aTargetMayGo) {
    transition::scaleTo(agent, *node, 0.5, 2, 2, end);
    node.reset();
    play(1);
    EXPECT_EQ(ends, 1);
}
