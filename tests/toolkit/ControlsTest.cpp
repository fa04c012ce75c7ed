#include "host/Pictures.h"
#include "support/ToolkitTest.h"

class ControlsTest : public ToolkitTest {
protected:
    std::string story;
    Listeners listeners;

    void note(const std::string& event) { story += event + " "; }
    std::string taken() { return std::exchange(story, {}); }
    void tell(const std::string& key, const std::string& event) {
        listeners += selectors.listen(
            key, [this, event](const gameui::Touched& touched) { note(event + (touched.tap ? "!" : "")); });
    }
    // The presentations that show, in their order.
    std::string look(const std::string& name) {
        std::string shown;
        for (auto& [key, pss] : symbols[name].data().pssData)
            if (symbols[name].getPss(key)->visible()) shown += key + " ";
        return shown;
    }
};

TEST_F(ControlsTest, button) {
    showNodes("{Style=\"button_main\",Name=\"btn\",Size={200,72},Position={480,320},ButtonText=\"x\"}");
    gameui::Button& button = symbols.button("btn");
    tell("btn_evTapped", "tap");
    listeners += button.evDisabledTouch.add([this] { note("disabled"); });

    EXPECT_EQ(look("btn"), "normal text ");
    press(button);
    EXPECT_EQ(look("btn"), "pressed text ");
    release(10, 10); // away from it
    EXPECT_EQ(look("btn"), "normal text ");
    tap(button);
    EXPECT_EQ(taken(), "tap! ");

    button.setEnabled(false);
    press(button);
    EXPECT_EQ(look("btn"), "disabled text ");
    release(480, 320);
    EXPECT_EQ(taken(), "disabled ");
}

TEST_F(ControlsTest, buttonsWithoutAPressedPictureShine) {
    showNodes(
        "{Style=\"button_round\",Name=\"btn\",Position={480,320},NormalFileData=\"btn_back\"},"
        "{Name=\"still\",ctype=\"ButtonObjectData\",Size={64,64},Position={100,100},NormalFileData=\"btn_"
        "back\"}");
    press(symbols["btn"]);
    EXPECT_EQ(look("btn"), "normal ");
    EXPECT_EQ(symbols["btn"].getNode()->color.r, 2);
    release(480, 320);
    EXPECT_EQ(symbols["btn"].getNode()->color.r, 1);
    // One that its own tap switches off must not stay lit.
    listeners += selectors.listen("btn_evTapped", [this] { symbols.button("btn").setEnabled(false); });
    tap(symbols["btn"]);
    EXPECT_EQ(symbols["btn"].getNode()->color.r, 1);

    // Without TouchEnable a button is inert, but its event is there for who listens.
    tell("still_evTapped", "still");
    tap(symbols["still"]);
    EXPECT_EQ(taken(), "");
}

TEST_F(ControlsTest, holding) {
    showNodes("{Style=\"button_main\",Name=\"btn\",Size={200,72},Position={480,320}}");
    gameui::Button& button = symbols.button("btn");
    int repeats = 0;
    listeners += button.evHoldBegin.add([this] { note("begin"); });
    listeners += button.evHoldEnd.add([this] { note("end"); });
    listeners += button.evHolding.add([&](double, double) { ++repeats; });
    tell("btn_evTapped", "tap");
    button.setHoldingOn(0.5, 0.03); // who listened before still does

    press(button);
    play(0.4);
    release(480, 320);
    EXPECT_EQ(taken(), "tap! "); // too short
    press(button);
    play(1);
    release(480, 320);
    EXPECT_EQ(taken(), "begin tap! end ");
    // Two frames fill a step of 0.03 s, and the third fires: ten in half a second.
    EXPECT_NEAR(repeats, 10, 1);

    button.setHoldingOff();
    press(button);
    play(1);
    release(480, 320);
    EXPECT_EQ(taken(), "tap! ");

    // The screen may go as the hold begins.
    button.setHoldingOn(0);
    listeners += button.evHoldBegin.add([this] { root.reset(); });
    repeats = 0;
    press(button);
    play(0.1);
    EXPECT_EQ(taken(), "begin ");
    EXPECT_EQ(repeats, 0);
}

TEST_F(ControlsTest, toggles) {
    showNodes(
        "{Style=\"check\",Name=\"check\",Position={100,320},CheckedState=false,ComboBoxIndex=1},"
        "{Style=\"switch\",Name=\"switch\",Position={300,320},ComboBoxIndex=1}");
    for (std::string name : {"check", "switch"}) {
        gameui::Toggle& toggle = symbols.toggle(name);
        tell(name + "_evOn", "on");
        tell(name + "_evOff", "off");
        listeners += toggle.evDisabledTouch.add([this] { note("disabled"); });

        EXPECT_TRUE(toggle.checkedState()); // whatever the layout says
        EXPECT_TRUE(toggle.getPss("color")->visible()) << "its looks change, its background stays";
        toggle.changeState(true);
        EXPECT_EQ(taken(), "");
        toggle.changeState(false);
        EXPECT_EQ(taken(), "off ");
        toggle.setState(true);
        EXPECT_EQ(taken(), "");
        tap(toggle);
        tap(toggle);
        EXPECT_EQ(taken(), "off! on! ");

        std::string before = look(name);
        press(toggle);
        release(600, 10); // the finger has left it
        EXPECT_TRUE(toggle.checkedState());
        EXPECT_EQ(look(name), before);
        EXPECT_EQ(taken(), "");

        toggle.setDisable();
        tap(toggle);
        EXPECT_TRUE(toggle.checkedState());
        EXPECT_EQ(taken(), "disabled ");
    }
}

// A group where one is always on: the handler changes the others while the event is still under way.
TEST_F(ControlsTest, togglesMayChangeInsideTheirEvents) {
    showNodes(
        "{Style=\"check\",Name=\"a\",Position={100,320}},{Style=\"check\",Name=\"b\",Position={300,320}}");
    gameui::Toggle &a = symbols.toggle("a"), &b = symbols.toggle("b");
    b.setState(false);
    listeners += a.evOff->add([&](auto&) { a.changeState(true); });
    listeners += b.evOn->add([&](auto&) { a.setState(false); });
    tap(a);
    EXPECT_TRUE(a.checkedState());
    tap(b);
    EXPECT_FALSE(a.checkedState());
    EXPECT_TRUE(b.checkedState());
}

TEST_F(ControlsTest, aLabelWithoutATextIsEmpty) {
    showNodes("{Name=\"a\"}");
    auto data = std::make_shared<gameui::Description>();
    data->type = "gameui.Label";
    Own<UIBase> label = gameui::createNode(*root, data, symbols);
    label->toNode(selectors, agent);
    EXPECT_EQ(dynamic_cast<gameui::Label&>(*label).getText(), "");
    EXPECT_EQ(label->getSize().w, 0);
}

TEST_F(ControlsTest, barsFillFromEitherEnd) {
    showNodes("{Style=\"bar\",Name=\"bar\",Size={200,20},Position={480,320}}");
    gameui::LoadingBar& bar = symbols.bar("bar");
    bar.setPercent(0.25);
    auto filled = [&] {
        frame();
        Bitmap picture = display.readPixels();
        std::string ends;
        for (double x : {-90.0, 90.0}) {
            Point at = bar.getNode()->localToScreen({x, 0});
            ends += picture.pixels[(size_t(at.y) * picture.width + size_t(at.x)) * 4] ? '+' : '-';
        }
        return ends;
    };
    EXPECT_EQ(filled(), "+-");
    bar.setDirection(false);
    EXPECT_EQ(filled(), "-+");
    bar.setDirection(true);
    EXPECT_EQ(filled(), "+-");
}

TEST_F(ControlsTest, bars) {
    showNodes(
        "{Style=\"bar\",Name=\"bar\",Size={200,20},Position={480,320},ProgressInfo=80},"
        "{Style=\"slider\",Name=\"slider\",Size={200,20},Position={480,100},PercentInfo=50}");
    gameui::LoadingBar& bar = symbols.bar("bar");
    EXPECT_EQ(bar.getPercent(), 80); // full, as the document has it
    bar.setPercent(0.15);
    EXPECT_EQ(bar.getPercent(), 0.15);
    EXPECT_EQ(bar.getValue(), 30);
    bar.setLength(60);
    EXPECT_EQ(bar.getPercent(), 0.5);
    EXPECT_THROW(bar.setLength(0), std::logic_error);

    auto& slider = symbols.get<gameui::Slider>("slider");
    EXPECT_EQ(slider.getPercent(), 0.5);
    press(slider);
    drag(500, 540);
    drag(530, 540);
    EXPECT_NEAR(slider.getPercent(), 0.75, 1e-9);
    drag(900, 540);
    EXPECT_EQ(slider.getPercent(), 1);
    EXPECT_EQ(slider.getValue(), 200);
    release(900, 540);
    slider.setDisable();
    slider.setValue(20);
    EXPECT_EQ(slider.getPercent(), 1);
}
