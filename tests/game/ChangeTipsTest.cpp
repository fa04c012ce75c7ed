#include <gmock/gmock.h>

#include "game/card/Dialog_playerInfo.h"
#include "game/card/Logic_userInfoChangeTips.h"
#include "support/GameTest.h"

using testing::ElementsAre;

namespace {

class ChangeTipsTest : public GameTest {
protected:
    void startAt(int lv, double exp) {
        player().record.set("lv", lv).set("exp", exp);
        fetchProfile();
    }
    RtAgent agent{RtAgent::root()};
};

// A won club match in city 1 gives 25. Level 4 needs 230, level 5 320; the last one needs nothing.
TEST_F(ChangeTipsTest, theBarRunsThroughEveryNewLevel) {
    const struct {
        LevelUp levelUp;
        std::vector<std::vector<double>> segments; // level, from, by, of
    } cases[] = {
        {{4, 220, 5, 60}, {{5, 220, 10, 230}, {5, 0, 50, 320}}},
        {{4, 220, 6, 330}, {{5, 220, 10, 230}, {6, 0, 320, 320}, {6, 0, 0, 410}}},
        {{60, 0, 61, 1e6}, {}},
    };
    for (auto& [levelUp, expected] : cases) {
        std::vector<std::vector<double>> segments;
        for (auto& s : levelUp.segments()) segments.push_back({double(s.lv), s.curExp, s.gotExp, s.maxExp});
        if (expected.empty())
            EXPECT_EQ(segments.back()[3], 0);
        else
            EXPECT_EQ(segments, expected);
    }
}

TEST_F(ChangeTipsTest, aNewLevelIsCelebratedBeforeTheResult) {
    startAt(4, 220);
    Logic_userInfoChangeTips tips(agent);
    bool done = false;
    tips.show({2, 1, "win"}, [&] { done = true; });
    play(0.2);
    EXPECT_FALSE(done);
    tap(Point{568, 320});
    EXPECT_FALSE(done) << "not while the dialog is still coming";
    play(2);
    tap(Point{568, 320});
    play(1);
    EXPECT_TRUE(done);
    EXPECT_THAT(takeCommands(), ElementsAre("userProfile.getTitleRole", "userProfile.getStatInfo"));
    EXPECT_TRUE(the<Cache>().getData("statInfo").has("farPraise"));

    done = false;
    tips.show({2, 1, "win"}, [&] { done = true; });
    play(0.2);
    EXPECT_TRUE(done) << "nothing has changed";
    tips.remove();
}

// The server may answer when the player has left the level that was won.
TEST_F(ChangeTipsTest, aNewLevelIsToldByTheNextResultAndOnce) {
    startAt(4, 220);
    Logic_userInfoChangeTips(agent).remove();
    the<UserInfo>().updateExp(2, 1, "win");
    for (bool isTold : {true, false}) {
        Logic_userInfoChangeTips tips(agent);
        bool done = false;
        tips.show([&] { done = true; });
        play(2);
        EXPECT_EQ(done, !isTold);
        tap(Point{568, 320});
        play(1);
        EXPECT_TRUE(done);
        tips.remove();
    }
}

TEST_F(ChangeTipsTest, aNewTitleFollowsTheNewLevel) {
    the<Cache>().saveData("titleName", Record::list({"19101001", "19102001", "19103001", "19103002"}));
    startAt(4, 220);
    Logic_userInfoChangeTips tips(agent);
    bool done = false;
    tips.show({2, 1, "win"}, [&] { done = true; });
    play(1);
    tap(Point{568, 320});
    play(4);
    look("newtitle");
    EXPECT_FALSE(done) << "the player's card tells of it";
    Dialog_playerInfo::clear();
    play(1);
    EXPECT_TRUE(done);
    EXPECT_EQ(the<Cache>().getData("titleName")[4], Record("19001001")) << "told once";
    tips.remove();
}

TEST_F(ChangeTipsTest, aRefusedTitleHoldsNothingUp) {
    startAt(4, 10);
    server->faults.err["userProfile.getTitleRole"] = true;
    Logic_userInfoChangeTips tips(agent);
    bool done = false;
    tips.check({2, 1, "win"}, [&] { done = true; });
    play(0.2);
    EXPECT_TRUE(done);
    EXPECT_EQ(the<UserInfo>().getExp(), 35);
    tips.remove();
}

TEST_F(ChangeTipsTest, theScreen) {
    startAt(5, 50);
    for (int width : {1136, 960}) {
        setWidth(width);
        Dialog_levelUpTips dialog({4, 220, 5, 60});
        int picture = 0;
        for (double step : {0.3, 0.3, 0.3, 0.4, 1.2}) {
            play(step);
            look("levelup_" + std::to_string(width) + "_" + std::to_string(++picture));
        }
        EXPECT_NEAR(dialog.symbols["cont_gameFrame_unit"].getPosition().x, 280, 1);
        dialog.remove();
    }
}

} // namespace
