#pragma once

#include <string>

#include "support/ScreenTest.h"
#include "toolkit/Toolkit.h"
#include "toolkit/gameui/gameui.h"

// A ScreenTest with the toolkit, and a layout on the screen:
//     show("res://ani/data/general/pop_connect.rec");
//     tap(symbols["btn_connect"]);
class ToolkitTest : public ScreenTest {
protected:
    ToolkitTest() {
        addToolkit(app);
        gameui::setBaseUri("res://ani/");
        gameui::setDefaultTTF({"res://launcher/fnt/font_sys.ttf", 22, 1024, 1024});
    }

    // A whole screen, in place of the one before.
    void show(const std::string& uri) {
        root.reset();
        symbols = {};
        selectors = {};
        root = gameui::newCCSScene(agent, uri, symbols, selectors);
        frame();
    }
    // The same from records that the test writes: the nodes of a screen.
    void showNodes(const std::string& nodes,
                   const std::string& animation = "Animation={Speed=1,Timelines={}},AnimationList={}") {
        files.write("data://test.rec", "return {Content={Content={" + animation +
                                           ",ObjectData={Name=\"root\",Size={960,640},Children={" + nodes +
                                           "}}}}}");
        gameui::loadCCBFile("data://test.rec");
        show("data://test.rec");
    }

    // The centre of a widget on the screen.
    Point place(UIBase& widget) {
        Box box = widget.getLocalRect();
        return widget.getNode()->localToScreen({(box.l + box.r) / 2, (box.t + box.b) / 2});
    }
    using ScreenTest::press;
    using ScreenTest::tap;
    void press(UIBase& widget) { press(place(widget).x, place(widget).y); }
    void tap(UIBase& widget) { tap(place(widget).x, place(widget).y); }

    RtAgent agent{RtAgent::root()};
    gameui::Symbols symbols;
    gameui::Selectors selectors;
    Own<UIBase> root;
};
