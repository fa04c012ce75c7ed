#include <filesystem>

#include "host/Pictures.h"
#include "support/ToolkitTest.h"
#include "toolkit/display/WheelProgress.h"
#include "toolkit/effects/trailer.h"
#include "toolkit/gameui/Action.h"
#include "toolkit/gameui/ListViewPanel2.h"
#include "toolkit/gameui/WaterflowLayoutPanel.h"
#include "toolkit/gameui/debug.h"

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
    for (std::string family : {"btn_main", "btn_plain", "btn_refuse", "btn_back", "btn_close"}) {
        symbols.button(family + "_pressed").setSelected();
        gameui::Button& disabled = symbols.button(family + "_disabled");
        if (!disabled.getPss("disabled")) disabled.setDisabledColor({0.4, 0.4, 0.4});
        disabled.setEnabled(false);
    }
    for (std::string kind : {"swh", "ckb"}) {
        for (const char* state : {"", "_pressed", "_disabled"})
            symbols.toggle(kind + "_off" + state).setState(false);
        for (const char* state : {"_on", "_off"}) symbols.toggle(kind + state + "_disabled").setDisable();
    }
    auto show = [&](const char* name, std::initializer_list<const char*> looks) {
        symbols[name].hideAllPss();
        for (const char* look : looks) symbols[name].showPss(look);
    };
    show("swh_on_pressed", {"normalBack"});
    show("swh_off_pressed", {"pressBack"});
    show("ckb_on_pressed", {"pressBack", "nodeNormal"});
    show("ckb_off_pressed", {"pressBack"});
    look("buttons");
}

TEST_F(GalleryTest, texts) {
    page("texts");
    const char* story =
        "球房的灯一盏盏亮起来，老板娘把最后一颗黑球摆正。今晚的客人不多，可是每一个都带着自己的球杆。"
        "开球吧，第一杆总是最响的那一杆。";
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
    symbols.get<gameui::Slider>("sld_off").setDisable();
    int number = 0;
    for (double value : {0.1, 0.35, 0.7, 1.0}) {
        UIBase& place = symbols["wheel_" + std::to_string(++number)];
        TexturePtr ring = the<Textures>().get("res://image/ring.png");
        auto empty = place.getNode()->add<WheelProgress>(ring);
        empty->color = {0.2, 0.25, 0.3, 1};
        empty->setScale(40);
        place.getNode()->add<WheelProgress>(ring, value)->setScale(40);
    }
    look("bars");
}

TEST_F(GalleryTest, symbols) {
    page("buttons");
    gameui::showSymbolsArea(symbols, gameui::cacheTTF());
    gameui::withDebug(symbols["btn_main_pressed"]);
    gameui::showTree(*root);
    look("symbols");

    std::vector<std::weak_ptr<UIBase>> frames;
    for (const char* name : {"btn_main", "btn_plain", "btn_refuse"}) frames.push_back(symbols[name].weak());
    gameui::showFrames(agent, frames);
    input.key("Left");
    frame();
    EXPECT_FALSE(symbols["btn_main"].visible());
    EXPECT_TRUE(symbols["btn_refuse"].visible());
}

TEST_F(GalleryTest, motion) {
    page("motion");
    play(1); // the showers are in full swing
    gameui::Action action(agent, "data://gallery/motion.rec", symbols);
    action.repeatAction("motion");
    transition::moveTo(agent, *symbols["img_motion_tween"].getNode(), 1, 400, {});
    play(0.4);
    look("motion");
}

TEST_F(GalleryTest, effects) {
    page("effects");
    std::vector<trailer::Scrolls::Row> rows;
    for (std::string i : {"1", "2", "3", "4"})
        rows.push_back({symbols["s9_scroll_" + i], symbols["img_scroll_" + i], symbols["txt_scroll_" + i]});
    trailer::Scrolls scrolls(agent, rows);
    scrolls.scorllFlash(1);
    play(1.03);
    trailer::changeTextNumber(agent, symbols.label("fnt_count"), 1, 0, 1280);
    DisplayNode& card = *symbols["s9_card_front"].getNode();
    trailer::turnOverX(agent, card, card, 0.9);
    DisplayNode& ball = *symbols["img_drop"].getNode();
    trailer::gravityDrop(agent, ball, ball.x - 60, ball.y - 20, 90, 0, 400);
    trailer::shakeInterval(agent, symbols["btn_shake"], 0.6, 0.1, 2, 0.3);
    play(0.72);
    look("effects");
}

namespace {

// An item of a list: a layout of its own.
class Item : public gameui::ListItem {
public:
    Item(RtAgent& agent, UIBase& father, const char* uri)
        : root(gameui::newCCSNode(agent, &father, uri, symbols, selectors)) {}
    Size getSize() const override { return symbols["item_space"].getSize(); }
    void placeAt(double x, double y) override { root->setPosition(x, y); }

    gameui::Symbols symbols;
    gameui::Selectors selectors;
    Own<UIBase> root;
};

} // namespace

TEST_F(GalleryTest, lists) {
    page("lists");
    std::vector<std::unique_ptr<Item>> items;
    auto make = [&](UIBase& father, const char* uri) {
        items.push_back(std::make_unique<Item>(agent, father, uri));
        return items.back().get();
    };
    const char* names[] = {"小雨",   "黑八老王", "一杆清台", "球房阿姨", "夜猫子",
                           "左手刀", "南城小李", "不服再来", "白球快跑"};
    auto& players = symbols.get<gameui::ListViewPanel2>("ver_players");
    players.createList(
        [&](UIBase& father, int index) {
            Item* item = make(father, "data://gallery/item_player.rec");
            item->symbols.label("txt_player_name").setText(names[index - 1]);
            item->symbols.label("txt_player_score").setText(2600 - 130 * index);
            return item;
        },
        int(std::size(names)));
    auto picture = [&](UIBase& father, const std::string& sheet, const std::string& name) {
        Item* item = make(father, "data://gallery/item_picture.rec");
        gameui::PssData data;
        data.type = gameui::PssData::Type::sprite;
        data.file = {gameui::FileData::Type::sprite, name + ".png", sheet};
        item->symbols["cont_picture"].replacePresentations("default", data);
        return item;
    };
    auto& balls = symbols.get<gameui::ListViewPanel2>("hor_balls");
    balls.createList(
        [&](UIBase& father, int index) {
            return picture(father, "res://image/balls.plist", "small_" + std::to_string(index));
        },
        15);
    auto& icons = symbols.get<gameui::WaterflowLayoutPanel>("scr_icons");
    icons.setRowAndLineWidth(0, 0);
    const char* things[] = {"big_gem", "big_chip", "big_ticket", "big_piece", "big_coin", "btn_friend",
                            "btn_cue", "btn_mail", "btn_shop",   "btn_rank",  "btn_task", "btn_video"};
    icons.addItem([&](UIBase& father,
                      int index) { return picture(father, "res://image/kit.plist", things[index - 1]); },
                  int(std::size(things)));
    icons.createList(1);

    // A flick upward: the list runs on after the finger has left.
    Point from = place(players);
    press(from.x, from.y);
    for (int i = 1; i <= 6; ++i) drag(from.x, from.y - 8 * i);
    release(from.x, from.y - 56);
    // Beyond its first ball a list gives way, and springs back later.
    from = place(balls);
    press(from.x, from.y);
    for (int i = 1; i <= 6; ++i) drag(from.x + 15 * i, from.y);
    look("lists");
}
