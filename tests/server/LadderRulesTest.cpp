#include <gtest/gtest.h>

#include "server/ladder.h"
#include "support/ServerTest.h"

// What the client's rungs and stars play after a match is what the server has made of it.
TEST(LadderRules, AMatchMovesOneStar) {
    TemporaryFolder folder;
    App machine;
    machine.add<Loop>();
    server::GameServer server({folder.path(), 0, 0, 7});
    server::Player& player = server.create();
    struct Place {
        int lv, star, starNum;
    };
    const struct {
        const char* name;
        Place from;
        bool won;
        Place to;
    } cases[] = {
        {"a star more", {11, 1, 13}, true, {11, 2, 14}},
        {"a full level and a win", {11, 3, 15}, true, {10, 1, 16}},
        {"an empty level and a loss", {10, 0, 15}, false, {11, 2, 14}},
        {"nothing to lose", {15, 0, 0}, false, {15, 0, 0}},
        {"to the top", {1, 5, 60}, true, {0, 0, 61}},
        {"at the top", {0, 0, 61}, true, {0, 0, 62}},
        {"from the top", {0, 0, 61}, false, {1, 5, 60}},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.name);
        Record& ladder = player.record.at("ladder");
        ladder.set("lv", test.from.lv);
        ladder.set("star", test.from.star);
        ladder.set("starNum", test.from.starNum);
        server::countLadderMatch(player, test.won);
        EXPECT_EQ(player.record["ladder"]["lv"], test.to.lv);
        EXPECT_EQ(player.record["ladder"]["star"], test.to.star);
        EXPECT_EQ(player.record["ladder"]["starNum"], test.to.starNum);
    }
}
