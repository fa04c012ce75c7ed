#include <gtest/gtest.h>

#include "game/ladder/Widget_ladderResult.h"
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
        std::string seen;
        auto look = [&](const DisplayNode& node, auto& self) -> void {
            if (node.uiObject && node.uiObject->name() == "txt_ladder_title" && node.uiObject->visible()) {
                const double y = node.localToScreen({}).y;
                if (std::abs(y - 320) < 90) seen = dynamic_cast<gameui::Label&>(*node.uiObject).getText();
            }
            for (auto& child : node.children()) self(*child, self);
        };
        look(*panel.playerInfo->root().getNode(), look);
        return seen;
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
