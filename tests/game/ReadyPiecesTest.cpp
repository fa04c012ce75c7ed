#include <gmock/gmock.h>

#include "game/ready/Action_rewardIcon.h"
#include "game/ready/Logic_generalCitys.h"
#include "game/ready/Widget_itemTips.h"
#include "game/ready/Widget_readyStart.h"
#include "game/ready/slides.h"
#include "launcher/bestFit.h"
#include "support/ShellTest.h"
#include "toolkit/gameui/gameui.h"

using testing::ElementsAre;

namespace {

// The pieces on a screen like those of the modes.
class ReadyPiecesTest : public ShellTest {
protected:
    void SetUp() override { build(1136); }

    void build(int width) {
        display.resize(width, 640);
        display.setContent(width, 640);
        showNodes(R"(
            {Style="picture",Name="cover_ready",FileData="res://image/club_dim.jpg",Size={1136,640},HorizontalEdge="BothEdge",VerticalEdge="BothEdge",PrePosition={0.5,0.5}},
            {Style="layout",Name="CSD_citySelect",Size={960,640},FileData="res://ani/data/main/layer_citySelect.rec"},
            {Style="layout",Name="CSD_matching",Size={960,640},FileData="res://ani/data/game/layer_matching.rec",VisibleForFrame=false},
            {Style="group",Name="cont_start",Size={344,112},HorizontalEdge="RightEdge",RightMargin=32,VerticalEdge="BottomEdge",BottomMargin=24},
            {Style="group",Name="cont_reward",Size={0,0},Position={240,200},Children={{Style="picture",Name="img_gem",FileData="big_gem",Size={96,96},Position={0,0}}}})");
        bestFit::fitScene(symbols);
    }
};

TEST_F(ReadyPiecesTest, theArrowsGoThroughTheOpenCities) {
    Logic_generalCitys citys(symbols, selectors);
    std::vector<std::string> events;
    citys.evLeft.always([&](int city) { events.push_back("left " + std::to_string(city)); });
    citys.evRight.always([&](int city) { events.push_back("right " + std::to_string(city)); });
    citys.evLocked.always([&](int city) { events.push_back("locked " + std::to_string(city)); });
    auto arrows = [&] {
        return std::pair(symbols["btn_citySelect_left"].visible(), symbols["btn_citySelect_right"].visible());
    };
    auto tapArrow = [&](const char* name) {
        tap(symbols[name]);
        play(2);
    };
    citys.initInfo(7);
    EXPECT_EQ(arrows(), std::pair(true, false));
    citys.initInfo(2);
    citys.lockCityRange(3);
    EXPECT_EQ(arrows(), std::pair(true, true));
    tapArrow("btn_citySelect_right");
    tapArrow("btn_citySelect_right");
    tapArrow("btn_citySelect_left");
    tapArrow("btn_citySelect_left");
    EXPECT_EQ(arrows(), std::pair(false, true));
    EXPECT_THAT(events, ElementsAre("right 3", "locked 3", "left 2", "left 1"));
    events.clear();
    citys.lockCity(4);
    tapArrow("btn_citySelect_right");
    citys.initInfo(4);
    tapArrow("btn_citySelect_left");
    EXPECT_THAT(events, ElementsAre("locked 4"));
    citys.remove();
}

TEST_F(ReadyPiecesTest, quickTapsChangeThePictureOnce) {
    Logic_generalCitys citys(symbols, selectors);
    citys.initInfo(1);
    play(1);
    auto& pictures = symbols["cont_citySelect_act_city"].getNode()->children();
    const auto first = pictures.back();
    tap(symbols["btn_citySelect_right"]);
    play(0.2);
    tap(symbols["btn_citySelect_right"]);
    EXPECT_EQ(pictures.back(), first);
    play(0.3);
    EXPECT_NE(pictures.back(), first) << "the second tap holds nothing up";
    const auto second = pictures.back();
    play(1);
    EXPECT_EQ(pictures.back(), second);
    EXPECT_EQ(citys.getCurCityIndex(), 3);
    look("city_3");
    tap(symbols["btn_citySelect_right"]);
    play(0.5);
    const auto fourth = pictures.back();
    const double alpha = fourth->children().front()->color.a;
    tap(symbols["btn_citySelect_left"]);
    EXPECT_NEAR(fourth->children().front()->color.a, alpha, 0.2) << "it comes in before it leaves";
    play(1.5);
    EXPECT_NE(pictures.back(), fourth);
    citys.remove();
}

TEST_F(ReadyPiecesTest, theStartPanelTellsWhatWasTapped) {
    Widget_readyStart start(agent, symbols["cont_start"]);
    std::vector<std::string> events;
    start.evStart.always([&] { events.push_back("start"); });
    start.evInfo.always([&] { events.push_back("info"); });
    start.evBack.always([&] { events.push_back("back"); });
    for (int count : {3210, 12}) start.setClubCountOL(count);
    EXPECT_EQ(start.symbols.label("txt_readyStart_ol_num_text").getText(), "在线12人");
    frame();
    for (const char* control : {"swh_readyStart_info", "swh_readyStart_info", "btn_readyStart_start"})
        tap(start.symbols[control]);
    EXPECT_THAT(events, ElementsAre("info", "back", "start"));
    EXPECT_EQ(start.getNodeUI("btn_readyStart_start"), start.symbols["btn_readyStart_start"].touchNode());
    EXPECT_FALSE(start.getNodeUI("btn_elsewhere"));
    start.remove();
}

TEST_F(ReadyPiecesTest, theScreen) {
    for (int width : {1136, 960}) {
        build(width);
        Logic_generalCitys citys(symbols, selectors);
        citys.initInfo(5);
        Widget_readyStart start(agent, symbols["cont_start"]);
        start.setClubCountOL(3210);
        Action_rewardIcon glow(symbols["cont_reward"]);
        glow.playRepeat();
        Widget_itemTips tips(agent, symbols["cont_reward"], " 绿色大轮（通用）", {184, 60});
        EXPECT_LT(tips.symbols.label("txt_itemTips_content").getSize().h, 40) << "one line";
        tips.setPosition(0, -64);
        play(1);
        look("ready_" + std::to_string(width));
        Action_generalCitySelect band(symbols);
        Action_generalMatch match(symbols);
        bool back = false;
        band.up();
        match.up([&] { match.down([&] { back = true; }); });
        play(0.35);
        look("matching_" + std::to_string(width));
        EXPECT_TRUE(symbols["CSD_matching"].visible());
        play(1);
        EXPECT_TRUE(back);
        EXPECT_FALSE(symbols["CSD_matching"].visible());
        for (Removable* piece :
             std::initializer_list<Removable*>{&citys, &start, &glow, &tips, &band, &match})
            piece->remove();
    }
}

} // namespace
