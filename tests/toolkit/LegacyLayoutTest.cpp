#include <gmock/gmock.h>

#include <numbers>

#include "support/ToolkitTest.h"
#include "toolkit/gameui/BarView.h"
#include "toolkit/gameui/ScrollView.h"
#include "toolkit/gameui/ccbConverter.h"
#include "toolkit/gameui/legacyWidgets.h"

namespace {

// Writes property lists as the older editor does.
std::string value(double number) {
    return "<real>" + std::to_string(number) + "</real>";
}
std::string value(const std::string& text) {
    return "<string>" + text + "</string>";
}
std::string value(const char* text) {
    return value(std::string(text));
}
std::string value(bool truth) {
    return truth ? "<true/>" : "<false/>";
}
struct Xml {
    std::string text;
};
std::string value(const Xml& xml) {
    return xml.text;
}
template <class... T>
Xml list(const T&... items) {
    return {"<array>" + (std::string() + ... + value(items)) + "</array>"};
}
using Entry = std::pair<std::string, std::string>;
template <class T>
Entry is(const char* key, const T& of) {
    return {key, value(of)};
}
Xml record(const std::vector<Entry>& entries) {
    std::string text;
    for (auto& [key, of] : entries) text += "<key>" + key + "</key>" + of;
    return {"<dict>" + text + "</dict>"};
}

class LegacyLayoutTest : public ToolkitTest {
protected:
    void write(const std::string& name, const Xml& document) {
        files.write("data://" + name,
                    "<?xml version=\"1.0\" encoding=\"UTF-8\"?>"
                    "<!DOCTYPE plist SYSTEM \"PropertyList-1.0.dtd\"><plist version=\"1.0\">" +
                        document.text + "</plist>");
    }
    // A node of the first form: everything stands among its properties.
    static Xml first(const char* kind, std::vector<Entry> properties, const Xml& children = list()) {
        for (Entry always : {is("visible", true), is("anchorPoint", list(0.5, 0.5)),
                             is("isRelativeAnchorPoint", true), is("contentSize", list(960.0, 640.0)),
                             is("position", list(0.0, 0.0)), is("scaleX", 1.0), is("scaleY", 1.0)})
            if (std::ranges::find(properties, always.first, &Entry::first) == properties.end())
                properties.push_back(always);
        return record({is("class", kind), is("properties", record(properties)), is("children", children)});
    }
    // One of the fourth: a list of names and values.
    static Xml fourth(const char* kind, const char* name, const std::vector<Entry>& properties,
                      const Xml& children = list()) {
        std::string entries;
        for (auto& [key, of] : properties)
            entries += "<dict><key>name</key>" + value(key) + "<key>value</key>" + of + "</dict>";
        return record({is("baseClass", kind), is("memberVarAssignmentName", name),
                       is("properties", Xml{"<array>" + entries + "</array>"}), is("children", children)});
    }
};

constexpr const char *kit = "res://image/kit.plist", *balls = "res://image/balls.plist";

TEST_F(LegacyLayoutTest, theFirstFormStandsAsTodaysDocumentsDo) {
    write("old.ccb",
          record(
              {is("fileVersion", 3.0), is("stageWidth", 960.0), is("stageHeight", 640.0),
               is("nodeGraph",
                  first("CCNode", {is("anchorPoint", list(0.0, 0.0))},
                        list(first("CCMenuItemImage",
                                   {is("memberVarAssignmentName", "btn_go"), is("isEnabled", true),
                                    is("selector", "go"), is("position", list(200.0, 100.0)),
                                    is("spriteFramesFile", kit), is("spriteFileNormal", "btn_play.png"),
                                    is("spriteFileSelected", "btn_play_pressed.png"),
                                    is("spriteFileDisabled", "btn_play.png")}),
                             first("CCSprite", {is("memberVarAssignmentName", "spi_ball"),
                                                is("position", list(480.0, 320.0)), is("rotation", 90.0),
                                                is("spriteFramesFile", balls), is("spriteFile", "ball_8.png"),
                                                is("blendFunc", list(1.0, 771.0))}))))}));
    show("data://old.ccb");
    EXPECT_EQ(place(symbols["btn_go"]).x, 200);
    EXPECT_EQ(place(symbols["btn_go"]).y, 540);
    EXPECT_EQ(symbols["btn_go"].getSize().w, 64) << "a button is as large as its picture";
    EXPECT_DOUBLE_EQ(symbols["spi_ball"].getNode()->rotation, -std::numbers::pi / 2);
    int gone = 0;
    Listener go = selectors.listen("go", [&] { ++gone; });
    tap(symbols["btn_go"]);
    EXPECT_EQ(gone, 1);
    savePicture("gallery/legacy_first");
}

TEST_F(LegacyLayoutTest, theFourthFormStandsAsTodaysDocumentsDo) {
    auto toggle = [](const char* name, double x) {
        return fourth(
            "OrvikSwitch", name,
            {is("visible", true), is("position", list(x, 40.0, 0.0)), is("anchorPoint", list(0.5, 0.5)),
             is("normalOn", list(kit, "switch_on.png")), is("selectedOn", list(kit, "switch_on_pressed.png")),
             is("normalOff", list(kit, "switch_off.png")),
             is("selectedOff", list(kit, "switch_off_pressed.png")),
             is("disabled", list(kit, "switch_disabled.png"))});
    };
    auto node = [&](const char* kind, const char* name, const Xml& position, std::vector<Entry> more,
                    const Xml& children = list()) {
        more.insert(more.end(),
                    {is("visible", true), is("anchorPoint", list(0.5, 0.5)), is("position", position)});
        return fourth(kind, name, more, children);
    };
    write(
        "inner.ccb",
        record({is("fileVersion", 4.0),
                is("resolutions", list(record({is("name", "box"), is("width", 200.0), is("height", 100.0)}))),
                is("nodeGraph", fourth("CCNode", "", {is("visible", true)},
                                       list(node("CCNode", "innerCorner", list(20.0, 10.0, 2.0), {}))))}));
    write(
        "new.ccb",
        record(
            {is("fileVersion", 4.0),
             is("resolutions", list(record({is("name", "phone"), is("width", 960.0), is("height", 640.0)}))),
             is("nodeGraph",
                fourth("CCNode", "", {is("visible", true)},
                       list(node("CCLayerColor", "back", list(480.0, 320.0, 0.0),
                                 {is("contentSize", list(100.0, 50.0, 1.0)), is("opacity", 255.0),
                                  is("color", list(20.0, 60.0, 45.0))}),
                            node("CCLabelTTF", "txt", list(50.0, 90.0, 4.0),
                                 {is("string", "旧版布局"), is("fontSize", list(28.0, 0.0))}),
                            node("CCScale9Sprite", "frame", list(480.0, 320.0, 0.0),
                                 {is("spriteFrame", list(kit, "panel.png")),
                                  is("preferedSize", list(400.0, 160.0)), is("insetLeft", 18.0),
                                  is("insetTop", 18.0), is("insetRight", 18.0), is("insetBottom", 18.0)}),
                            node("CCGroup", "tabs", list(480.0, 160.0, 0.0),
                                 {is("contentSize", list(240.0, 80.0, 0.0))},
                                 list(toggle("a", 60), toggle("b", 180))),
                            node("CCMenuItemImage", "btn", list(60.0, 60.0, 3.0),
                                 {is("normalSpriteFrame", list(kit, "btn_shop.png")),
                                  is("selectedSpriteFrame", list(kit, "btn_shop.png")),
                                  is("disabledSpriteFrame", list(kit, "btn_shop.png"))}),
                            node("CCPopupLayer", "pop", list(760.0, 320.0, 0.0),
                                 {is("contentSize", list(120.0, 120.0, 0.0))},
                                 list(node("CCSprite", "shown", list(60.0, 60.0, 0.0),
                                           {is("displayFrame", list(balls, "ball_9.png"))}))),
                            node("CCBFile", "inner", list(300.0, 500.0, 0.0),
                                 {is("ccbFile", "data://inner.ccb")}),
                            fourth("CCSprite", "corner",
                                   {is("anchorPoint", list(0.5, 0.5)), is("position", list(60.0, 60.0, 2.0)),
                                    is("displayFrame", list(balls, "ball_3.png"))},
                                   list(node("CCNode", "middle", list(50.0, 50.0, 4.0), {}))))))}));
    show("data://new.ccb");
    EXPECT_EQ(place(symbols["corner"]).x, 1136 - 60) << "counted from the top right corner";
    EXPECT_EQ(place(symbols["corner"]).y, 60);
    EXPECT_TRUE(symbols["corner"].visible()) << "unless the document says otherwise";
    EXPECT_EQ(symbols["middle"].getPosition().x,
              symbols["corner"].getPss<Sprite>("default")->getSize().w / 2);
    EXPECT_EQ(symbols["back"].getSize().h, 320);
    EXPECT_EQ(place(symbols["innerCorner"]).x, 300 + 200 - 20) << "a layout inside keeps its own size";
    EXPECT_EQ(place(symbols["innerCorner"]).y, 640 - 500 - 100 + 10);

    auto& layer = symbols.get<gameui::PopupLayer>("pop");
    layer.popdown(0.2);
    play(0.1);
    layer.popup(0.2);
    play(0.3);
    EXPECT_EQ(layer.getScale().x, 1);
    EXPECT_TRUE(layer.visible());

    SwitchGroup& tabs = symbols.get<gameui::Group>("tabs").switches();
    int told = 0;
    Listener selected = selectors.listen("tabs_ItemSelected", [&] { ++told; });
    tap(symbols["b"]);
    savePicture("gallery/legacy_fourth");
    EXPECT_EQ(tabs.selected(), "b");
    tap(symbols["a"]);
    EXPECT_FALSE(symbols.toggle("b").checkedState());
    tap(symbols["a"]);
    EXPECT_EQ(tabs.selected(), "");
    EXPECT_EQ(told, 2);

    layer.popdown(0.2);
    root.reset(); // before it has gone down
    play(0.3);
}

TEST_F(LegacyLayoutTest, aMalformedDocumentIsNamedWithWhatItLacks) {
    write("bad.ccb",
          record({is("fileVersion", 1.0),
                  is("nodeGraph", record({is("class", "CCNode"), is("properties", record({}))}))}));
    try {
        gameui::loadCCBFile("data://bad.ccb");
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "layout data://bad.ccb: anchorPoint is missing");
    }
    EXPECT_THROW(gameui::convertCCBToOrvikUI(Record::table()), std::invalid_argument);
}

TEST_F(LegacyLayoutTest, aTallContentFollowsFingerAndBar) {
    showNodes(R"({Style="panel",Name="s9",Size={480,400},Position={480,320}},
                 {Style="group",Name="place",Size={400,320},Position={280,480},AnchorPoint={0,1}})");
    auto view = gameui::newScrollViewWithBar(agent, symbols["place"], {400, 320});
    for (int i = 0; i < 15; ++i) {
        auto ball = view->container().getNode()->add<Image>("res://ani/asset/game/img/ball" +
                                                            std::to_string(i + 1) + ".png");
        ball->setPosition(180, 50 + 60 * i);
        ball->setScale(0.4);
    }
    view->setContentSize({}, 920);
    std::vector<Own<gameui::BarView>> bars;
    for (double value : {0.1, 0.5, 0.9}) {
        auto& bar =
            bars.emplace_back(own<gameui::BarView>(symbols["s9"], gameui::BarView::Look{.size = {200, 16}}));
        bar->toNode({}, agent);
        bar->setPosition(400, value * 100 - 50);
        bar->setValue(value);
    }
    frame();
    const Point bar = place(view->scrollBar());
    press(bar.x, bar.y - 100);
    drag(bar.x, bar.y - 60);
    drag(bar.x, bar.y + 300);
    frame();
    savePicture("gallery/scroll_view");
    EXPECT_EQ(view->getVal(), 600) << "the bar's end is the content's";
    release(bar.x, bar.y + 300);
    view->setContentSize({}, 200);
    EXPECT_FALSE(view->scrollBar().visible());
    EXPECT_EQ(view->getVal(), 0) << "what has become shorter than the view is seen from its beginning";
    bars.clear();
    view.reset();
}

} // namespace
