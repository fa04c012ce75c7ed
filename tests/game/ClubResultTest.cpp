#include <gtest/gtest.h>

#include "game/club/Widget_clubResult.h"
#include "support/ShellTest.h"

class ClubResultTest : public ShellTest {
protected:
    ClubResultTest() {
        director.getStage("scene").add<Image>("res://image/club_dim.jpg")->setPosition(568, 320);
        place->setPosition(568, 320);
    }
    std::string text(const std::string& name) { return panel->symbols.label(name).getText(); }
    std::string chips(Widget_clubResultRole& role) {
        return role.symbols.label("fnt_resultClubRole_chip_num").getText();
    }

    Own<UIBase> place = gameui::newRoot(agent);
    Own<Widget_clubResult> panel = own<Widget_clubResult>(agent, *place);
};

// As after a win in the fifth club, against a VIP whose praise chips have a fraction.
TEST_F(ClubResultTest, countsUpWhatTheMatchWasWorth) {
    panel->playerInfo->initInfo("16108003", "台球小子", true);
    panel->enemyInfo->initInfo("16108011", "一杆清台的老王", false);
    panel->playerInfo->winOrLose("win");
    panel->enemyInfo->winOrLose("lose");
    panel->updateRoleChips({4000, 0});
    play(0.5);
    look("club_result_1");
    play(0.6);
    EXPECT_EQ(chips(*panel->playerInfo), "4000");

    bool done = false;
    panel->updatePraise({{{8, 2, 0, 1}, {1, 0, 12, 0}}}, {640, 151.5}, [&] { done = true; });
    play(0.5);
    look("club_result_2");
    play(1.7);
    EXPECT_TRUE(done);
    EXPECT_EQ(text("fnt_resultClub_praise_player_1"), "8 x");
    EXPECT_EQ(text("fnt_resultClub_praise_enemy_3"), "x 12");
    EXPECT_EQ(text("fnt_resultClub_praise_chip_enemy"), "151");
    EXPECT_EQ(panel->symbols["sbar_resultClub_praise_player_1"].getSize().w, 100);
    EXPECT_EQ(panel->symbols["sbar_resultClub_praise_enemy_3"].getSize().w, 142);
    EXPECT_FALSE(panel->symbols["sbar_resultClub_praise_player_3"].visible());

    panel->showChipParticle({640, 151.5});
    panel->updateRoleChips({640, 151.5});
    panel->playerInfo->showReplayTips(true);
    panel->enemyInfo->showReplayTips(false);
    play(0.6);
    look("club_result_3");
    play(1);
    EXPECT_EQ(chips(*panel->playerInfo), "4640");
    EXPECT_EQ(chips(*panel->enemyInfo), "151");
}
