#include "host/DisplayNode.h"

#include "host/Pictures.h"
#include "support/DisplayTest.h"

class DisplayNodeTest : public DisplayTest {
protected:
    Stage2D stage;

    void SetUp() override {
        display.evDraw.always([this](Canvas& canvas) { stage.draw(canvas); });
    }
    std::shared_ptr<Image> square(double size, int color) {
        auto image = std::make_shared<Image>(texture(1, 1, {color}));
        image->setSize(size, size);
        return image;
    }
    static void expectPoint(Point found, double x, double y) {
        EXPECT_NEAR(found.x, x, 1e-9);
        EXPECT_NEAR(found.y, y, 1e-9);
    }
};

TEST_F(DisplayNodeTest, childrenDrawInTheirOrderOrBehindASmallerZ) {
    auto parent = stage.add();
    parent->setPosition(50, 50);
    auto red = square(20, 0xff0000), green = square(20, 0x00ff00), blue = square(20, 0x0000ff);
    for (auto& node : {red, green, blue}) parent->append(node);
    draw();
    expectPixel(50, 50, 0x0000ff);
    red->setZ(-1);
    draw();
    expectPixel(50, 50, 0x0000ff);
    parent->sortChildrenByZ(true);
    draw();
    expectPixel(50, 50, 0xff0000);
    red->setZ(0);
    draw();
    expectPixel(50, 50, 0x0000ff);
    blue->insertBefore(*green);
    draw();
    expectPixel(50, 50, 0x00ff00);
    green->remove();
    green->remove();
    red->hide();
    blue->setBrightness(0.5);
    parent->setAlpha(0.5);
    draw();
    expectPixel(50, 50, 0x000040);
    parent->remove();
    EXPECT_TRUE(blue->removed());
    draw();
    expectPixel(50, 50, 0);
}

TEST_F(DisplayNodeTest, pointsFollowTheTransformsAndTheCamera) {
    auto outer = stage.add(), inner = outer->add();
    outer->setPosition(100, 50);
    outer->rotation = 3.14159265358979323846 / 2; // clockwise: the x axis points down
    inner->setPosition(10, 0);
    inner->setScale(2, -1);
    expectPoint(inner->localToWorld({5, 3}), 103, 70);
    expectPoint(inner->worldToLocal({103, 70}), 5, 3);
    expectPoint(inner->parentToLocal({20, -3}), 5, 3);
    stage.setCamera({100, 50}, {100, 50});
    expectPoint(inner->localToScreen({5, 3}), 106, 90);
    expectPoint(inner->screenToLocal({106, 90}), 5, 3);
    expectPoint(stage.screenToWorld({0, 0}), 50, 25);
    inner->append(square(4, 0xffffff));
    draw();
    expectPixel(100, 70, 0xffffff);
}

TEST_F(DisplayNodeTest, contentFitsIntoAViewOfAnotherShape) {
    display.setContent(100, 100);
    display.resize(300, 150);
    auto whole = square(140, 0x00ff00); // more than the content
    whole->setPosition(50, 50);
    stage.root().append(whole);
    BgColorStage behind{"", 0, 0, 1};
    Listener listener = display.evDraw.add([&](Canvas& canvas) { behind.draw(canvas); });
    draw();
    expectPixel(10, 75, 0x0000ff); // the whole view, and drawn last
    listener.remove();
    draw();
    expectPixel(74, 75, 0);
    expectPixel(76, 1, 0x00ff00);
    expectPixel(223, 148, 0x00ff00);
    expectPixel(226, 75, 0);
    expectPoint(display.screenToContent({75, 150}), 0, 100);
    expectPoint(display.contentToScreen({100, 0}), 225, 0);

    display.setContent(20, 11); // 20 x 10.5, in whole numbers
    display.resize(400, 210);
    draw();
    expectPixel(2, 105, 0x00ff00);
}

TEST_F(DisplayNodeTest, effectsHoldForTheSubtree) {
    auto parent = stage.add();
    parent->append(square(100, 0x808080));
    parent->setPosition(50, 50);
    parent->setScissor(Box{-10, -10, 10, 10});
    draw();
    expectPixel(45, 45, 0x808080);
    expectPixel(35, 45, 0);
    parent->setScissor({});
    parent->setBlend(Blend{Factor::one, Factor::one});
    parent->append(square(20, 0x404040));
    draw();
    expectPixel(45, 45, 0xc0c0c0);
    expectPixel(35, 45, 0x808080);
}

// The picture  R G  in every way that a frame can lie in its sheet; anchored to its upper left corner.
//              B W
TEST_F(DisplayNodeTest, picturesTurnAndFlip) {
    const int r = 0xff0000, g = 0x00ff00, b = 0x0000ff, w = 0xffffff;
    const struct {
        int orientation;
        bool flipx, flipy;
        int seen[4]; // row by row
    } cases[] = {
        {upright, false, false, {r, g, b, w}},
        {upright, true, false, {g, r, w, b}},
        {flipV, false, false, {b, w, r, g}},
        {transpose, false, false, {r, b, g, w}},
        {flipU | transpose, false, false, {g, w, r, b}}, // packed clockwise, so it turns back
        {flipU | transpose, true, false, {w, g, b, r}},
        {flipU | transpose, false, true, {r, b, g, w}},
    };
    TexturePtr picture = texture(4, 4, {r, r, g, g, r, r, g, g, b, b, w, w, b, b, w, w});
    auto image = stage.add<ImageRect>(picture, Box{0, 0, 4, 4});
    image->setAnchor(-0.5, -0.5);
    image->setPosition(20, 20);
    image->setScale(10);
    for (auto& one : cases) {
        SCOPED_TRACE(testing::Message() << one.orientation << one.flipx << one.flipy);
        image->setArea({0, 0, 4, 4}, one.orientation);
        image->setFlip(one.flipx, one.flipy);
        draw();
        for (int i = 0; i < 4; ++i) expectPixel(22 + i % 2 * 36, 22 + i / 2 * 36, one.seen[i]);
    }
}

TEST_F(DisplayNodeTest, spritesPlayOnceAndReturnToTheirLoop) {
    auto sheet = texture(4, 1, {0x100000, 0x200000, 0x300000, 0x400000});
    auto set = std::make_shared<SpriteSet>();
    auto frame = [&](double x) { return SpriteSet::Frame{sheet, {x, 0, x + 1, 1}, upright, {}, {10, 20}}; };
    set->actions = {{"walk", {frame(0), frame(1)}, 0.1}, {"jump", {frame(2), frame(3)}, 0.1}};
    RtAgent agent(loop.root());
    auto sprite = stage.add<Sprite>(set, "walk", agent);
    auto shown = [&] { return sprite->frame()->texels.l; };
    EXPECT_EQ(shown(), 0);
    play(0.1);
    EXPECT_EQ(shown(), 1);
    play(0.1);
    EXPECT_EQ(shown(), 0);
    EXPECT_FALSE(sprite->changeAction("fly"));
    int finished = 0;
    EXPECT_TRUE(sprite->playAction("jump", [&] { ++finished; }));
    EXPECT_EQ(shown(), 2);
    play(0.1);
    EXPECT_EQ(shown(), 3);
    EXPECT_EQ(finished, 0);
    play(0.15);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(shown(), 0);
    sprite->playAction("jump", [&] { ++finished; });
    sprite->remove();
    play(0.5);
    EXPECT_EQ(finished, 1);
}
