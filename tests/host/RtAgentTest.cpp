#include "host/RtAgent.h"

#include <gmock/gmock.h>

#include "host/Own.h"
#include "support/AppTest.h"

using testing::ElementsAre;
using RtAgentTest = AppTest;

TEST_F(RtAgentTest, whatIsAddedDuringAFrameWaitsForTheNext) {
    RtAgent agent(loop.root());
    std::vector<std::string> calls;
    agent.everyFrame([&](double time, double) {
        calls.push_back("listener");
        if (time < 1.5 * Loop::step) {
            agent.nextFrame([&] { calls.push_back("next"); });
            RtAgent* child = new RtAgent(agent);
            child->everyFrame([&, child](double, double) {
                calls.push_back("child");
                delete child;
            });
        }
    });
    frame();
    EXPECT_THAT(calls, ElementsAre("listener"));
    frame();
    EXPECT_THAT(calls, ElementsAre("listener", "listener", "next", "child"));
}

TEST_F(RtAgentTest, timersKeepTheirTimeOverPausesAndRatios) {
    RtAgent agent(loop.root());
    RtAgent child(agent);
    std::vector<double> ticks;
    int once = 0;
    Timer three = child.interval(
        0.5, [&] { ticks.push_back(loop.now()); }, 3);
    child.wait(1, [&] { ++once; });
    play(0.75);
    agent.pause();
    play(10);
    agent.resume();
    EXPECT_NEAR(child.time(), 0.75, 1e-9);
    play(0.25);
    EXPECT_EQ(once, 1);
    agent.setTimeRatio(2);
    play(0.25);
    EXPECT_FALSE(three.active());
    play(2);
    ASSERT_EQ(ticks.size(), 3u);
    EXPECT_NEAR(ticks[0], 0.5, 1e-6);
    EXPECT_NEAR(ticks[1], 11, 1e-6);
    EXPECT_NEAR(ticks[2], 11.25, 1e-6);
}

// Each way to end an agent in the midst of its own frame; nothing of it may run after that.
TEST_F(RtAgentTest, canBeRemovedFromAnywhere) {
    struct Case {
        const char* name;
        std::function<void(std::unique_ptr<RtAgent>& parent, std::unique_ptr<RtAgent>& child)> end;
    };
    for (const Case& c : std::initializer_list<Case>{
             {"twice", [](auto&, auto&child) { child->remove(), child->remove(); }},
             {"parent first", [](auto&parent, auto&child) { parent->remove(), child->remove(); }},
             {"freed", [](auto&, auto&child) { child.reset(); }},
             {"parent freed", [](auto&parent, auto&) { parent.reset(); }},
             {"freed by its own event",
              [](auto&, auto&child) {
                  child->evDestroyed.always([&child] { child.reset(); });
                  child->remove();
              }},
         }) {
        SCOPED_TRACE(c.name);
        auto parent = std::make_unique<RtAgent>(loop.root());
        auto child = std::make_unique<RtAgent>(*parent);
        int destroyed = 0, late = 0, answered = 0, heard = 0;
        Event<> outer;
        child->evDestroyed.always([&] { ++destroyed; });
        auto answer = child->guard([&](int) { ++answered; });
        child->listen(outer, [&] { ++heard; });
        answer(1), outer();
        child->everyFrame([&](double, double) { c.end(parent, child); });
        child->everyFrame([&](double, double) { ++late; });
        child->wait(0.01, [&] { ++late; });
        play(0.1);
        answer(2), outer();
        EXPECT_EQ(destroyed, 1);
        EXPECT_EQ(late, 0);
        EXPECT_EQ(answered, 1);
        EXPECT_EQ(heard, 1);
        if (child) {
            EXPECT_FALSE(child->everyFrame([&](double, double) { ++late; }).active());
            RtAgent grandchild(*child);
            EXPECT_TRUE(grandchild.removed());
        }
        play(0.1);
        EXPECT_EQ(late, 0);
    }
}

TEST_F(RtAgentTest, anErrorEndsOnlyItsCallback) {
    RtAgent agent(loop.root(), "shaky");
    int calls = 0;
    agent.nextFrame([] { throw std::runtime_error("broken on purpose"); });
    agent.everyFrame([&](double, double) { ++calls; });
    play(0.05);
    EXPECT_EQ(calls, 3);
    EXPECT_EQ(takeErrors(), 1);
}

// A button takes down its own screen: removed at once, freed after the frame.
TEST_F(RtAgentTest, ownedObjectsOutliveTheirLastFrame) {
    struct Screen : Removable {
        std::vector<std::string>& log;
        explicit Screen(std::vector<std::string>& l) : log(l) {}
        ~Screen() override { log.push_back("freed"); }
        void remove() override { log.push_back("removed"); }
    };
    std::vector<std::string> log;
    Own<Screen> screen = own<Screen>(log);
    loop.root().nextFrame([&] {
        Screen* self = screen.get();
        screen = own<Screen>(log);
        self->log.push_back("still here");
    });
    frame();
    EXPECT_THAT(log, ElementsAre("removed", "still here", "freed"));
    screen.reset();
    frame();
}

// A screen lets go of its widgets alone: its parts, and theirs, end with it, and find the widgets still
// there.
TEST_F(RtAgentTest, partsAreFreedBeforeTheWidgetsThatTheyReferTo) {
    struct Thing : Removable {
        std::vector<std::string>& log;
        const std::string name;
        Own<Thing> widgets{}, part{};
        Thing(std::vector<std::string>& l, std::string n) : log(l), name(std::move(n)) {}
        ~Thing() override { log.push_back(name + " freed"); }
        void remove() override {
            widgets.reset();
            log.push_back(name + " removed");
        }
    };
    std::vector<std::string> log;
    auto screen = own<Thing>(log, "screen");
    screen->widgets = own<Thing>(log, "widgets");
    screen->part = own<Thing>(log, "part");
    screen->part->part = own<Thing>(log, "its part");
    screen.reset();
    EXPECT_THAT(log, ElementsAre("widgets removed", "screen removed"));
    log.clear();
    frame();
    EXPECT_THAT(log, ElementsAre("screen freed", "part removed", "part freed", "its part removed",
                                 "its part freed", "widgets freed"));
}

// At the end of the program a screen goes down before the parts that it stands on.
TEST(AppEndTest, partsOutliveWhatStandsOnThem) {
    struct Screen : Removable {
        bool& found;
        explicit Screen(bool& f) : found(f) {}
        ~Screen() override { found = App::current().find<Event<>>() != nullptr; }
        void remove() override {}
    };
    bool found = false;
    {
        App app;
        app.add<Loop>();
        app.add<Event<>>();
        app.add<Own<Screen>>(own<Screen>(found));
    }
    EXPECT_TRUE(found);
}
