#include <filesystem>

#include "host/Pictures.h"
#include "support/ToolkitTest.h"
#include "toolkit/display/WheelProgress.h"

// The toolkit to look at, a page a theme, in build/screens/gallery.
class GalleryTest : public ToolkitTest {
protected:
    GalleryTest() {
        std::filesystem::copy(SOURCE_DIR "/tests/toolkit/gallery", dataFolder.path() / "gallery");
    }
    void page(const std::string& name) { show("data://gallery/" + name + ".rec"); }
    void look(const std::string& name) {
        frame();
        savePicture("gallery/" + name);
    }
};

TEST_F(GalleryTest, buttons) {
    page("buttons");
    for (const char* family : {"btn_main", "btn_plain", "btn_refuse"}) {
        symbols.button(std::string(family) + "_pressed").setSelected();
        symbols.button(std::string(family) + "_disabled").setEnabled(false);
    }
    symbols.toggle("swh_sound").setState(false);
    symbols.toggle("ckb_hint").setState(false);
    look("buttons");
}

TEST_F(GalleryTest, texts) {
    page("texts");
    const char* story =
        "球房的灯一盏盏亮起来，老板娘把最后一颗黑球摆正。今晚的客人不多，可是每一个都带着自己的球杆。";
    for (const char* name : {"txt_wrap_left", "txt_wrap_center"}) {
        symbols.label(name).setMaxWidth(376);
        symbols.label(name).setText(story);
    }
    look("texts");
}

TEST_F(GalleryTest, bars) {
    page("bars");
    symbols.bar("nbar_amber").setPercent(0.8);
    symbols.bar("nbar_green").setPercent(1);
    symbols.bar("nbar_blue").setPercent(0.45);
    symbols.bar("nbar_red").setPercent(0.15);
    int number = 0;
    for (double value : {0.1, 0.35, 0.7, 1.0}) {
        UIBase& place = symbols["wheel_" + std::to_string(++number)];
        auto wheel = place.getNode()->add<WheelProgress>(the<Textures>().get("res://image/ring.png"), value);
        wheel->setScale(36);
    }
    look("bars");
}
