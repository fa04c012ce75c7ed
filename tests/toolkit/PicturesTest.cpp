#include "support/DisplayTest.h"
#include "support/ToolkitTest.h"
#include "toolkit/display/CycledScroll.h"
#include "toolkit/display/ProgressBar.h"
#include "toolkit/display/Rect.h"
#include "toolkit/display/Scale9Sprite.h"
#include "toolkit/display/Stages.h"
#include "toolkit/display/WheelProgress.h"

class PicturesTest : public DisplayTest {
protected:
    // The node's space begins at (20, 20) of the view.
    void show(DisplayNode& picture) {
        DisplayNode place;
        place.setPosition(20, 20);
        place.append(picture.shared_from_this());
        draw([&](Canvas& canvas) { place.drawTree(canvas); });
    }
};

TEST_F(PicturesTest, progressBarCutsItsPicture) {
    auto bar = std::make_shared<ProgressBar>(texture(4, 1, {0xff0000, 0x00ff00, 0x0000ff, 0xffffff}),
                                             Box{0, 0, 4, 1}, 50, 100, Size{40, 4});
    bar->setAnchor(-0.5, -0.5);
    bar->setSampler(Sampler{.linear = false});
    show(*bar);
    expectPixel(25, 21, 0xff0000);
    expectPixel(35, 21, 0x00ff00);
    expectPixel(41, 21, 0);
    bar->setValue(-5);
    show(*bar);
    expectPixel(20, 21, 0);
    EXPECT_THROW(bar->setLength(0.0000001), std::logic_error);
}

TEST_F(PicturesTest, scale9KeepsItsCorners) {
    // A 3 x 3 picture: red corners, green edges, blue centre.
    constexpr int r = 0xff0000, g = 0x00ff00, b = 0x0000ff;
    auto frame = std::make_shared<Scale9Sprite>(texture(3, 3, {r, g, r, g, b, g, r, g, r}), Size{20, 10});
    frame->setSampler(Sampler{.linear = false});
    frame->setSize({}, 12);
    show(*frame); // centred
    expectPixel(10, 14, r);
    expectPixel(11, 14, g);
    expectPixel(28, 25, g);
    expectPixel(29, 25, r);
    expectPixel(20, 20, b);
    expectPixel(10, 20, g);
}

TEST_F(PicturesTest, wheelUncoversClockwise) {
    auto wheel = std::make_shared<WheelProgress>(texture(2, 2, {0xffffff, 0xffffff, 0xffffff, 0xffffff}));
    wheel->setScale(10);
    struct Case {
        double value;
        bool topRight, bottomRight, bottomLeft, topLeft;
    };
    for (Case each : {Case{-0.1, 0, 0, 0, 0}, Case{0, 0, 0, 0, 0}, Case{0.25, 1, 0, 0, 0},
                      Case{0.5, 1, 1, 0, 0}, Case{0.75, 1, 1, 1, 0}, Case{1, 1, 1, 1, 1}}) {
        wheel->setValue(each.value);
        show(*wheel);
        expectPixel(28, 12, each.topRight ? 0xffffff : 0);
        expectPixel(21, 15, each.topRight ? 0xffffff : 0);
        expectPixel(28, 28, each.bottomRight ? 0xffffff : 0);
        expectPixel(12, 28, each.bottomLeft ? 0xffffff : 0);
        expectPixel(12, 12, each.topLeft ? 0xffffff : 0);
    }
}

TEST_F(PicturesTest, cycledScrollNeverEnds) {
    auto pattern =
        std::make_shared<CycledScroll>(texture(2, 2, {0xff0000, 0x00ff00, 0x0000ff, 0xffffff}), Size{10, 10});
    pattern->setAnchor(-0.5, -0.5);
    show(*pattern);
    expectPixel(28, 20, 0xff0000);
    pattern->setTextureCoord(-1, 0);
    show(*pattern);
    expectPixel(28, 20, 0x00ff00);
}

using StagesTest = ToolkitTest;

TEST_F(StagesTest, laterStagesCoverEarlierOnes) {
    Stages& stages = the<Stages>();
    auto add = [&](Color color) {
        auto stage = stages.newStage2D();
        stage->add<Rect>(Size{100, 100})->color = color;
        return stage;
    };
    auto color = [&] {
        frame();
        return display.readPixels().pixels.substr(0, 3);
    };
    auto red = add({1, 0, 0, 1});
    auto green = add({0, 1, 0, 1});
    EXPECT_EQ(color(), std::string("\0\xff\0", 3));
    stages.removeStage(*green);
    EXPECT_EQ(color(), std::string("\xff\0\0", 3));
    stages.addStage(green);
    stages.addStage(red); // where it is
    EXPECT_EQ(color(), std::string("\0\xff\0", 3));
    stages.removeAllStages();
    EXPECT_EQ(color(), std::string(3, '\0'));
}

TEST_F(StagesTest, locksNest) {
    showNodes("{Style=\"button_main\",Name=\"btn\",Size={200,72},Position={480,320}}");
    int taps = 0;
    auto listener = selectors.listen("btn_evTapped", [&] { ++taps; });
    Stage2D& stage = *root->getNode()->stage();
    auto tapped = [&] {
        tap(symbols["btn"]);
        return std::exchange(taps, 0) == 1;
    };
    unlock(stage); // one too many does no harm
    EXPECT_TRUE(tapped());
    lock(stage);
    lock(stage);
    EXPECT_FALSE(tapped());
    unlock(stage);
    EXPECT_FALSE(tapped());
    unlock(stage);
    EXPECT_TRUE(tapped());

    Stage2DPtr above = the<Stages>().newStage2D();
    lock(*above);
    Own<UIBase> cover = gameui::newCCSScene(agent, "data://test.rec", {}, {}, above);
    EXPECT_TRUE(tapped()) << "what comes to a locked stage is locked, too";
    unlock(*above);
    EXPECT_FALSE(tapped());
}

// A root's stage is drawn for as long as the root stands.
TEST_F(StagesTest, rootsTakeTheirStageWithThem) {
    size_t before = the<Stages>().getStages().size();
    for (int i = 0; i < 3; ++i) {
        showNodes("{Name=\"a\"}");
        EXPECT_EQ(the<Stages>().getStages().size(), before + 1);
    }
    root.reset();
    EXPECT_EQ(the<Stages>().getStages().size(), before);
}
