#include "toolkit/gameui/Action.h"

#include <cmath>

#include "host/Pictures.h"
#include "support/ToolkitTest.h"

using gameui::Action;

// A square that goes from x 100 to 200 in frames 0 to 10 (clip "go"), and back in 20 to 30 ("back").
struct ActionTest : ToolkitTest {
    std::string story;
    std::optional<Action> action;

    void show(
        const std::string& timelines =
            "{ActionTag='box',Property='Position',Frames={{0,100,50},{10,200,50},{20,200,50},{30,100,50}}}") {
        showNodes("{Name='box',Size={40,40},Position={100,50}}",
                  "Animation={Speed=1,Timelines={" + timelines +
                      "}},AnimationList={{Name='go',StartIndex=0,EndIndex=10},{Name='back',StartIndex=20,"
                      "EndIndex=30}}");
        action.emplace(agent, "data://test.rec", symbols);
    }
    std::function<void()> note(const std::string& what) {
        return [this, what] { story += what + " "; };
    }
    double x() { return symbols["box"].getPosition().x; }
};

TEST_F(ActionTest, aClipEndsOnItsLastFrame) {
    show();
    action->evFrame.always([this](int frame) { note(std::to_string(frame))(); });
    action->playAction("go", [this] {
        EXPECT_EQ(x(), 200);
        note("done")();
    });
    frame();
    EXPECT_EQ(x(), 100);
    EXPECT_EQ(story, "0 1 ");
    play(5 / 60.0);
    EXPECT_NEAR(x(), 150, 1e-6);
    play(1);
    EXPECT_EQ(story, "0 1 2 3 4 5 6 7 8 9 10 done ");
    action->playAction("no such clip", note("never"));
    play(0.1);
    EXPECT_EQ(story, "0 1 2 3 4 5 6 7 8 9 10 done ");
}

TEST_F(ActionTest, aNewClipAbandonsTheOneBefore) {
    show();
    action->playAction("go", note("go"));
    play(0.1);
    action->playAction("back", note("back"));
    EXPECT_EQ(x(), 200) << "no picture shows the widgets where the last clip left them";
    play(1);
    EXPECT_EQ(story, "back ");
    EXPECT_EQ(x(), 100);
}

TEST_F(ActionTest, repeatsTellEachPass) {
    show();
    auto hook = [this](int pass) { note("hook" + std::to_string(pass))(); };
    action->repeatAction("go", 2, note("done"), hook);
    play(1);
    EXPECT_EQ(story, "hook1 hook2 hook3 done ");
    action->repeatAction("go", 0, note("at once"));
    EXPECT_EQ(story, "hook1 hook2 hook3 done at once ");

    story.clear();
    action->repeatAction("back");
    play(0.4);
    action->waitFinish(note("pass"));
    play(0.2);
    EXPECT_EQ(story, "pass ");
    int last = 0; // of the frames, which are told to the end of the pass
    action->evFrame.always([&](int frame) { last = frame; });
    action->finish();
    EXPECT_EQ(x(), 100);
    play(0.5);
    EXPECT_EQ(x(), 100);
    EXPECT_EQ(last, 30);
}

TEST_F(ActionTest, anEndlessRepeatOfNothingTakesAFrameAPass) {
    show("");
    int passes = 0;
    action->repeatAction("go", {}, {}, [&](int pass) { passes = pass; });
    play(0.1);
    EXPECT_EQ(passes, 7);
    action->playAction("go", note("at once"));
    EXPECT_EQ(story, "at once ");
}

TEST_F(ActionTest, keyFramesHoldSwitchAndEase) {
    show(
        "{ActionTag='box',Property='Alpha',Frames={{0,255,Tween=false},{10,0}}},"
        "{ActionTag='box',Property='VisibleForFrame',Frames={{0,true},{10,false}}},"
        "{ActionTag='box',Property='Scale',Frames={{0,1,1,EasingData=4},{10,2,3}}},"
        "{ActionTag='box',Property='RotationSkew',Frames={{0,0,0,EasingData=6},{10,180,180}}},"
        "{ActionTag='box',Property='FileData',Frames={{FrameIndex=0,TextureFile='star'},{FrameIndex=10,"
        "TextureFile='glow'}}}");
    UIBase& box = symbols["box"];
    action->setCurrentFrame(5);
    EXPECT_EQ(box.getNode()->color.a, 1);
    EXPECT_TRUE(box.visible());
    EXPECT_EQ(box.getScale().x, 1.25);
    EXPECT_EQ(box.getScale().y, 1.5);
    EXPECT_DOUBLE_EQ(box.getNode()->rotation, std::acos(0));
    auto glow = box.getPss<Picture>("default")->getSize();
    action->setCurrentFrame(0);
    EXPECT_NE(box.getPss<Picture>("default")->getSize().w, glow.w);
    action->setCurrentFrame(99);
    EXPECT_EQ(box.getNode()->color.a, 0);
    EXPECT_FALSE(box.visible());
}

TEST_F(ActionTest, widgetsAndPlayersMayGoInTheMiddle) {
    show();
    action->playAction("go", note("done"));
    play(0.05);
    root.reset();
    play(1);
    EXPECT_EQ(story, "done ") << "who waits for the end still hears it";

    show();
    action->playAction("go", note("never"));
    action->evFrame.always([this](int) { action->remove(); });
    play(1);
    EXPECT_EQ(story, "done ");

    show();
    action->repeatAction("go", 2, note("never"), [this](int pass) {
        if (pass == 2) action->remove();
    });
    play(1);
    EXPECT_EQ(story, "done ");
}
