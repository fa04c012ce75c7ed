#include "host/Host.h"

#include <gmock/gmock.h>

#include "support/ScreenTest.h"

using testing::ElementsAre;
using HostTest = ScreenTest;

TEST_F(HostTest, aFrameGoesFromInputToDrawing) {
    std::vector<std::string> log;
    double touched = 0;
    input.evTouch.always([&](const TouchInput& touch) {
        log.push_back("input");
        touched = touch.time;
        loop.root().nextFrame([&] { log.push_back("next"); });
    });
    loop.root().everyFrame([&](double, double) { log.push_back("listener"); });
    display.evDraw.always([&](Canvas&) { log.push_back("drawing"); });
    double before = loop.now();
    input.touch(TouchKind::down, 1, 1);
    frame();
    EXPECT_GT(touched, before);
    frame();
    EXPECT_THAT(log, ElementsAre("input", "listener", "drawing", "listener", "next", "drawing"));
}

// The wall clock drives the same frames, 60 a second, until somebody exits.
TEST_F(HostTest, runsInRealTime) {
    loop.root().wait(0.2, [this] { host.exit(3); });
    auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(host.run(), 3);
    std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    EXPECT_GT(taken.count(), 0.1);
    EXPECT_EQ(loop.frame(), 12);
}
