#include <gtest/gtest.h>

#include "game/account.h"
#include "game/ladder/Dialog_ladderReward.h"
#include "game/ladder/Widget_ladderResult.h"
#include "game/profile/UserInfo.h"
#include "game/reward/Config_reward.h"
#include "support/ShellTest.h"

class LadderTest : public ShellTest {
protected:
    LadderTest() {
        director.getStage("scene").add<Image>("res://image/club_dim.jpg")->setPosition(568, 320);
        place->setPosition(568, 320);
    }
    static LadderInfo at(int lv, int star, std::optional<int> rank = {}) {
        LadderInfo info;
        info.lv = lv;
        info.star = star;
        info.rank = rank;
        return info;
    }

    // The first of that name that can be seen between the upper and the lower edge of the panels.
    static UIBase* find(UIBase& root, std::string_view name) {
        auto search = [name](const DisplayNode& node, auto& self) -> UIBase* {
            if (node.uiObject && node.uiObject->name() == name && node.uiObject->visible() &&
                std::abs(node.localToScreen({}).y - 320) < 100)
                return node.uiObject;
            for (auto& child : node.children())
                if (UIBase* found = self(*child, self)) return found;
            return nullptr;
        };
        return search(*root.getNode(), search);
    }

    Own<UIBase> place = gameui::newRoot(agent);
};

TEST_F(LadderTest, aRowOfStarsTellsWhichStepDoesntFit) {
    Widget_ladderStars row(agent, *place, 3);
    int ended = 0;
    auto done = [&] { ++ended; };
    EXPECT_TRUE(row.loseOneStar(done));
    EXPECT_FALSE(row.setStars(2));
    EXPECT_FALSE(row.addOneStar(done));
    EXPECT_TRUE(row.addOneStar(done));
    play(1);
    EXPECT_EQ(ended, 1);
    for (int star = 0; star < 3; ++star) EXPECT_FALSE(row.loseOneStar(done));
    EXPECT_TRUE(row.loseOneStar(done));
    play(1);
    EXPECT_EQ(ended, 4);
    row.remove();
}

// Whatever a match has changed, the rungs end where the server says.
TEST_F(LadderTest, theRungsFollowTheMatch) {
    Widget_ladderResult panel(agent, *place);
    panel.enemyInfo->setGroups(at(3, 2));
    const struct {
        const char* name;
        LadderInfo from, to;
    } cases[] = {
        {"a star more", at(11, 1), at(11, 2)},
        {"up", at(11, 3), at(10, 1)},
        {"down", at(10, 0), at(11, 2)},
        {"to the top", at(1, 5), at(0, 0, 12)},
        {"from the top", at(0, 0, 12), at(1, 5)},
        {"another rank", at(0, 0, 12), at(0, 0, 11)},
        {"the lowest loses", at(15, 0), at(15, 0)},
    };
    auto title = [&] {
        return dynamic_cast<gameui::Label&>(*find(panel.playerInfo->root(), "txt_ladder_title")).getText();
    };
    int picture = 0;
    for (auto& test : cases) {
        SCOPED_TRACE(test.name);
        panel.playerInfo->setGroups(test.from);
        frame();
        EXPECT_EQ(title(), Config_ladder::getLadderLVData(test.from.lv).name);
        panel.playerInfo->updateGroups(test.to);
        play(0.3);
        look("ladder_result_" + std::to_string(++picture));
        play(1.5);
        EXPECT_EQ(title(), Config_ladder::getLadderLVData(test.to.lv).name);
    }
    panel.playerInfo->setGroups(at(11, 2));
    panel.playerInfo->winOrLose("win");
    panel.enemyInfo->winOrLose("lose");
    panel.updatePraise({{{8, 2, 0, 1}, {1, 0, 4, 0}}}, {640, 151.5});
    play(2.2);
    look("ladder_result");
    panel.remove();
}

// As after a good week. Its rewards count once, however often the box is touched.
TEST_F(LadderTest, aWeekIsSettledPageByPage) {
    addAccount(app);
    Record rows = Record::list();
    for (auto [id, type, num] : {std::tuple("36105007", "coin", 32), std::tuple("46102220", "piece", 12),
                                 std::tuple("46104239", "ticket", 8), std::tuple("56101050", "gem", 20)})
        rows.append(Record::table({{"itemID", id}, {"type", type}, {"num", num}, {"isCurrency", true}}));
    LadderInfo before = at(4, 3), after = at(6, 0);
    before.starNum = 61;
    before.count = 64;
    int closed = 0;
    Dialog_ladderReward dialog(agent, {before, after, Config_reward::getRewardList(rows)}, [&] { ++closed; });
    int page = 0;
    auto see = [&](double seconds = 0.6) {
        play(seconds);
        look("ladder_reward_" + std::to_string(++page));
    };
    auto next = [&] { tap(dialog.symbols["btn_gameFrame_contiune"]); };
    see();
    next();
    see();
    next();
    for (int touch = 0; touch < 2; ++touch) tap(*find(dialog.root(), "btn_ladderReward_2_get"));
    EXPECT_EQ(the<UserInfo>().getBaseInfo().gem, 20) << "at once, and once";
    see(0.7);
    see(1.2);
    see(5);
    tap(dialog.symbols["cont_gameFrame_unit"]); // the rewards lie over it
    play(0.6);
    next();
    see();
    next();
    see();
    EXPECT_EQ(closed, 0);
    next();
    play(1);
    EXPECT_EQ(closed, 1);
    EXPECT_TRUE(dialog.removed());
}
