#include "host/Event.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST(EventTest, listenersMayChangeTheListDuringADispatch) {
    Event<int> event;
    std::vector<std::string> calls;
    Listener second, added;
    Listener first = event.add([&](int round) {
        calls.push_back("first");
        if (round > 1) return;
        second.remove();
        added = event.add([&](int) { calls.push_back("added"); });
    });
    second = event.add([&](int) { calls.push_back("second"); });
    event.always([&](int) { calls.push_back("third"); });
    event(1);
    EXPECT_THAT(calls, ElementsAre("first", "third"));
    calls.clear();
    event(2);
    EXPECT_THAT(calls, ElementsAre("first", "third", "added"));
}

TEST(EventTest, aListenerMayDestroyTheEventAndWhatItHolds) {
    auto event = std::make_unique<Event<>>();
    int calls = 0;
    // The second listener's own token is freed together with it.
    auto token = std::make_shared<Listener>();
    event->always([&] { ++calls, event.reset(); });
    *token = event->add([&calls, token] { ++calls; });
    token.reset();
    (*event)();
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(event, nullptr);
}

TEST(EventTest, onceMeansOnceEvenFromWithin) {
    Event<> event;
    int calls = 0;
    Listener listener = event.once([&] { ++calls, event(); });
    event();
    event();
    EXPECT_EQ(calls, 1);
}
