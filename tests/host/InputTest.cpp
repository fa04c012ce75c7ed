#include "host/Input.h"

#include <gmock/gmock.h>

#include "support/AppTest.h"

using testing::ElementsAre;
using InputTest = AppTest;

TEST_F(InputTest, fingersGetTheLowestFreeNumber) {
    Input input;
    std::vector<int> points;
    input.evTouch.always([&](const TouchInput& touch) { points.push_back(touch.index); });
    input.finger(900, TouchKind::down, 0, 0);
    input.finger(901, TouchKind::down, 0, 0);
    input.finger(900, TouchKind::up, 0, 0);
    input.finger(902, TouchKind::down, 0, 0);
    input.finger(901, TouchKind::move, 0, 0);
    input.finger(900, TouchKind::move, 0, 0); // has gone
    input.dispatch(0);
    EXPECT_THAT(points, ElementsAre(1, 2, 1, 1, 2));
}

TEST_F(InputTest, whatIsSentWaitsForTheNextFrame) {
    Input input;
    std::vector<std::string> log;
    input.evTouch.always([&](const TouchInput& touch) {
        log.push_back("touch at " + std::to_string(static_cast<int>(touch.time)));
        input.key("A");
        throw std::runtime_error("a handler that fails");
    });
    input.overKey = [](const KeyInput& key) { return key.key == "Return"; };
    input.evKey.always([&](const KeyInput& key) { log.push_back(key.key); });
    input.touch(TouchKind::down, 1, 2);
    input.key("Return");
    input.key("B");
    input.dispatch(5);
    EXPECT_THAT(log, ElementsAre("touch at 5", "B"));
    input.dispatch(6);
    EXPECT_THAT(log, ElementsAre("touch at 5", "B", "A"));
    EXPECT_EQ(takeErrors(), 1);
}
