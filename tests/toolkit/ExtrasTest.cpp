#include "support/ToolkitTest.h"
#include "toolkit/display/ScrollMap.h"
#include "toolkit/display/SpotLight.h"
#include "toolkit/display/Stages.h"
#include "toolkit/effects/FrameTable.h"
#include "toolkit/gameui/Dialog.h"

namespace {

// What the toolkit has beyond the game's own screens.
class ExtrasTest : public ToolkitTest {};

TEST_F(ExtrasTest, aTableOfFramesMovesWidgets) {
    showNodes(R"({Style="group",Name="a",Size={10,10}},{Style="group",Name="b",Size={10,10}})");
    FrameTable table(agent, symbols, *readRecord(R"(return {fps=30,
        {nodename="a",setAlpha={[0]=0,[10]=100},show={[0]=true,[29]=false}},
        {nodename="b",position={[5]={50,7},[10]={80,7}},rotation={[0]={0,0},[20]={1,180}}}})"));
    const DisplayNode &a = *symbols["a"].getNode(), &b = *symbols["b"].getNode();
    int ticks = 0;
    bool done = false;
    table.play([&] { done = true; });
    auto playTo = [&](int tick) {
        for (; ticks < tick; ++ticks) frame();
    };
    playTo(11); // frame 5
    EXPECT_NEAR(a.color.a, 0.5, 1e-9);
    EXPECT_EQ(b.x, 50);
    EXPECT_NEAR(b.rotation, 0.75 * std::numbers::pi, 1e-9);
    playTo(19); // frame 9: no key of a series that doesn't begin at 0
    EXPECT_EQ(b.x, 50);
    playTo(62);
    EXPECT_FALSE(a.visible());
    EXPECT_FALSE(done);
    playTo(63);
    EXPECT_TRUE(done);
    table.play();
    playTo(70);
    table.skip();
    EXPECT_EQ(b.x, 80);
    EXPECT_EQ(a.color.a, 1);
}

// Strips of 20 pixels, of which each covers one of the one below it.
TEST_F(ExtrasTest, stripsFollowEachOtherUntilNoMapIsLeft) {
    ScrollMap map(*readRecord(R"(return {{{"bar_back.png",60,2},{"bar_fill.png",120,1}}})"), "res://image");
    std::string story;
    ScrollLayer& layer = map.layer(1);
    layer.evMapChange.always([&](int number) { story += "map " + std::to_string(number) + " "; });
    layer.evFinished.always([&] { story += "end"; });
    Stage2D& stage = map.createStage(agent, ScrollMap::Camera{{480, 15}, {960, 30}});
    const DisplayNode& strips = *stage.root().children().at(0);
    frame();
    EXPECT_EQ(strips.children().size(), 2);
    EXPECT_EQ(strips.y, 31);
    for (int i = 0; i < 7; ++i) frame();
    EXPECT_EQ(story, "map 2 ");
    frame();
    EXPECT_EQ(strips.y, 40) << "two pixels a frame now";
    for (int i = 0; i < 30; ++i) frame();
    EXPECT_EQ(story, "map 2 map 3 end");
    EXPECT_EQ(strips.y, 58);
}

TEST_F(ExtrasTest, aLightShowsOneThingAndHidesTheRest) {
    Bitmap hole{3, 3, std::string(36, '\0')};
    for (size_t pixel = 0; pixel < 9; ++pixel) hole.pixels[pixel * 4 + 3] = pixel == 4 ? '\0' : '\xff';
    files.write("data://light.png", encodePng(hole));
    auto white = the<Stages>().newBgColorStage();
    white->red = white->green = white->blue = 1;
    auto light = the<Stages>().newStage2D()->add<SpotLight>(the<Textures>().get("data://light.png"));
    light->setPosition(300, 200);
    light->setScale(40);
    frame();
    const Bitmap seen = display.readPixels();
    auto red = [&](int x, int y) { return int(uint8_t(seen.pixels[size_t(y * seen.width + x) * 4])); };
    EXPECT_GT(red(300, 200), 240);
    for (auto [x, y] : {std::pair(0, 0), {200, 200}, {400, 200}, {300, 100}, {1135, 639}})
        EXPECT_LT(red(x, y), 10) << x << ", " << y;
}

TEST_F(ExtrasTest, aModalDialogKeepsTapsFromWhatLiesBelow) {
    showNodes(R"({Style="button_main",Name="btn_below",Size={240,72},Position={200,200},ButtonText="下"})");
    int taps = 0;
    Listener below = selectors.listen("btn_below_evTapped", [&] { ++taps; });
    files.write("data://dialog.rec", R"(return {Content={Content={Animation={Speed=1,Timelines={}},
        AnimationList={},ObjectData={Name="dialog",Size={960,640},Children={{Style="button_main",
        Name="btn_ok",Size={240,72},Position={600,400},ButtonText="好"}}}}}})");
    gameui::loadCCBFile("data://dialog.rec");
    auto tapBelow = [&] {
        frame();
        tap(symbols["btn_below"]);
        return std::exchange(taps, 0);
    };
    gameui::DialogBase dark(agent, "data://dialog.rec");
    EXPECT_EQ(tapBelow(), 1) << "hidden at first";
    dark.show();
    EXPECT_EQ(tapBelow(), 0);
    bool pressed = false;
    Listener ok = dark.selector.listen("btn_ok_evTapped", [&] { pressed = true; });
    tap(600, 640 - 400); // where the layout has it
    EXPECT_TRUE(pressed);
    dark.remove();
    EXPECT_EQ(tapBelow(), 1);

    using Touches = gameui::Dialog::Touches;
    for (Touches others : {Touches::taken, Touches::passed}) {
        gameui::Dialog dialog(agent, "data://dialog.rec", nullptr, others);
        dialog.show();
        EXPECT_EQ(place(dialog.symbols["btn_ok"]).y, 640 - 400);
        EXPECT_EQ(tapBelow(), others == Touches::passed);
        bool couldRead = false;
        dialog.evDialogClosed.always(
            [&](gameui::Dialog& closed) { couldRead = closed.symbols.find("btn_ok"); });
        dialog.close();
        EXPECT_TRUE(couldRead);
        EXPECT_EQ(tapBelow(), 1);
    }
}

} // namespace
