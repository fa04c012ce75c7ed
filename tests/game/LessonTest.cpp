#include <gmock/gmock.h>

#include <cmath>
#include <numbers>

#include "game/profile/Templates.h"
#include "game/table/game_numerica.h"
#include "session/MapData.h"
#include "support/GameTest.h"

using testing::ElementsAre;

namespace {

// A newcomer, who has chosen nothing yet.
class LessonTest : public GameTest {
protected:
    void SetUp() override {
        ServerTest::SetUp();
        ASSERT_EQ(signIn(), "");
        setWidth(1136);
        start();
    }
    void start() {
        the<GameDirector>().moudle("firstLoading");
        ASSERT_TRUE(untilLoaded([] {
            return isThere("btn_create_next") || isThere("txt_guide_1") || isThere("act_guide_vantel");
        }));
        play(0.5);
    }
    // Closes the program, and comes back.
    void startAgain() {
        switchOn();
        ASSERT_EQ(signIn(), "");
        setWidth(1136);
        start();
    }
    void chooseVoiceAndCue() {
        tapOn("btn_create_next", 3);
        tapOn("btn_create_next", 3);
        tap(part("btn_create_cue_confirm"));
        ASSERT_TRUE(untilLoaded([] { return isThere("txt_guide_1"); }));
    }

    // A finger goes around the cue ball until the aim stands at so many degrees.
    void turnAim(double degrees) {
        UIBase& cue = part("nod_contentGame_cueBall");
        const Point centre = cue.getNode()->localToScreen({0, 0});
        for (int drags = 0; drags < 40; ++drags) {
            const double left = std::remainder(-degrees * std::numbers::pi / 180 - cue.getNode()->rotation,
                                               2 * std::numbers::pi);
            if (std::abs(left) < 0.008) return;
            constexpr double reach = 300;
            auto at = [&](double angle) {
                return Point{centre.x + reach * std::cos(angle), centre.y + reach * std::sin(angle)};
            };
            drag(at(0), at(left));
        }
        FAIL() << "the aim doesn't follow";
    }
    void pull(double share) {
        const Point bar = place(part("slide_powerBar_cue"));
        drag({bar.x, bar.y - 100}, {bar.x, bar.y - 100 + 288 * share});
    }
    // The power bar can be pulled.
    static bool isTurn() { return !isLocked() && part("nod_powerBar").getPosition().x == 0; }
    void copy(const std::string& id) {
        const pool::Shot shot = templateOf<MapData>(id).steps.front().shot;
        if (shot.spiny != 0) {
            tapOn("btn_titleBg_tunning", 1.5);
            const double radius = game_numerica::cueballR / ONE;
            tap(part("spi_tunning_ball").getNode()->localToScreen({0, shot.spiny * radius}));
            play(1.5);
        }
        turnAim(std::atan2(shot.aimy, shot.aimx) * 180 / std::numbers::pi);
        pull(double(shot.force) / T_PHYSICS::HIT_MAX);
    }
    std::vector<std::string> lessonCommands() {
        std::vector<std::string> all = takeCommands();
        std::erase_if(all, [](const std::string& cmd) {
            return !cmd.starts_with("guide.") && cmd != "userProfile.setNickname";
        });
        return all;
    }
    void potTheFirstBall() {
        turnAim(31.6);
        play(1);
        pull(0.5);
        ASSERT_TRUE(until([] { return isShown("txt_guide_5") || isShown("txt_guide_4"); }));
        ASSERT_TRUE(isShown("txt_guide_5"));
    }
};

TEST_F(LessonTest, aNewcomerComesToTheLobbyByTouchesAlone) {
    chooseVoiceAndCue();
    play(2.5);
    look("lesson_1_touch");
    takeCommands();
    pull(1);
    play(1);
    EXPECT_TRUE(isShown("txt_guide_1")) << "the bar waits until the aim is right";

    turnAim(10);
    play(2);
    EXPECT_TRUE(isShown("txt_guide_2"));
    look("lesson_1_aim");
    turnAim(28.5);
    play(2);
    EXPECT_TRUE(isShown("txt_guide_3"));
    look("lesson_1_shoot");
    pull(0.03);
    ASSERT_TRUE(until([] { return isShown("txt_guide_4"); })) << "a ball that is missed";
    play(2);
    look("lesson_1_missed");

    server->faults.err["guide.finishGuide"] = true;
    potTheFirstBall();
    look("lesson_1_potted");
    ASSERT_TRUE(until([] { return isShown("txt_guide_2"); })) << "refused: the balls lie there again";
    server->faults.err.clear();
    potTheFirstBall();
    ASSERT_TRUE(until([] { return isThere("btn_createName_confirm"); }));
    play(1);
    look("lesson_1_name");
    tapOn("btn_createName_icon_2");
    tapOn("btn_createName_confirm");

    ASSERT_TRUE(untilLoaded([] { return isThere("act_guide_vantel"); }));
    play(2.5);
    look("lesson_ready");
    tap(part("btn_readyStart_start"));
    ASSERT_TRUE(untilLoaded([] { return isThere("txt_menuGame_guide"); }));
    ASSERT_TRUE(until([] { return isTurn(); }, 60));
    tapOn("btn_titleBg_club");
    EXPECT_FALSE(isTurn()) << "the coach shows it once more";
    for (const char* map : {"11503021", "11503014", "11503035"}) {
        play(11);
        look("lesson_" + text("txt_menuGame_guide") + "_coach");
        ASSERT_TRUE(until([] { return isTurn(); }, 60));
        look("lesson_" + text("txt_menuGame_guide") + "_player");
        copy(map);
        ASSERT_TRUE(until([] { return !isTurn(); }));
    }
    ASSERT_TRUE(until([] { return isTurn(); }, 60));
    pull(0.9);
    play(1);
    look("lesson_4_further");
    EXPECT_TRUE(isTurn()) << "only all one's force breaks";
    server->faults.err["guide.guideTitleRole"] = true;
    pull(1.1);
    play(3);
    look("lesson_4_break");
    ASSERT_TRUE(until([] { return !isTurn(); }));
    ASSERT_TRUE(until([] { return isTurn(); }, 60)) << "refused: the next break asks again";
    server->faults.err.clear();
    pull(1.1);
    ASSERT_TRUE(until([] { return isThere("btn_role"); }, 60));
    play(3);
    look("lesson_card");
    tapOn("btn_role");
    ASSERT_TRUE(untilLoaded([] { return isThere("btn_mainNpc_qvr"); }));
    EXPECT_THAT(lessonCommands(),
                ElementsAre("guide.finishGuide", "guide.finishGuide", "userProfile.setNickname",
                            "guide.guideTitleRole", "guide.guideTitleRole", "guide.finishGameGuide"));
    EXPECT_EQ(player().get("gem"), 110) << "paid once";
}

TEST_F(LessonTest, whoeverClosesTheProgramComesBackToTheirLesson) {
    chooseVoiceAndCue();
    startAgain();
    EXPECT_TRUE(isThere("txt_guide_1"));
    player().record.at("guide").set("17001001", true);
    startAgain();
    EXPECT_TRUE(isThere("act_guide_vantel"));
}

} // namespace
