#include <gtest/gtest.h>

#include <deque>

#include "physics/Outcome.h"
#include "server/computer.h"
#include "session/tableMessages.h"
#include "support/ServerTest.h"

namespace {

// Sees a match as a client does, from the messages alone, and simulates every shot itself.
struct Witness {
    server::Player& player;
    std::function<void(const Record&)> computer;
    pool::Physics table;
    std::string result;
    int turns = 0, mismatches = 0;

    Witness(server::Player& who, double skill) : player(who), computer(server::newComputer(who, skill)) {
        player.brain = [this](const Record& push) { hear(push); };
    }
    void hear(const Record& push) {
        const std::string cmd = push["cmd"].text();
        if (cmd == "play.win" || cmd == "play.lose") result = cmd;
        if (cmd == "play.playing" || cmd == "play.looking") {
            ++turns;
            const auto places = tableMessages::placesOf(push["map"]);
            ASSERT_TRUE(places);
            table.init(*places);
            table.updateMapFlag(uint16_t(push["mapFlag"].integer()));
        }
        if (cmd == "play.free_ball") {
            const auto place = tableMessages::pairOf(push);
            table.freeBall(place->x, place->y, 0);
        }
        computer(push);
    }
};

} // namespace

class MatchTest : public ServerTest {
protected:
    // Nobody signs in here: both players are the server's own, and so is the clock.
    void SetUp() override { server.emplace(server::GameServer::Options{folder.path() / "server", 0, 0, 7}); }
    void TearDown() override { EXPECT_EQ(machineLoop.errors(), 0); }

    Record ask(server::Player& player, const std::string& cmd, const Record& args = {}) {
        Record reply;
        server->ask(player, cmd, args, [&](const Record& answer) { reply = answer; });
        return reply;
    }
};

TEST_F(MatchTest, TwoPlayWholeMatchesAndTheStakeChangesHands) {
    server::Player &first = server->create(), &second = server->create();
    Witness one(first, 0.9), other(second, 0.4);
    const double before = first.get("chip") + second.get("chip");
    int wins = 0;
    for (int match = 0; match < 6; ++match) {
        Record data;
        one.result = other.result = "";
        server->ask(first, "play.apply", Record::table({{"id", 2}}),
                    [&](const Record& reply) { data = reply; });
        EXPECT_FALSE(data) << "nobody is there yet";
        ask(second, "play.apply", Record::table({{"id", 2}}));
        ASSERT_EQ(data["map"].size(), 32u);
        EXPECT_EQ(data["enemy"]["uid"], second.uid);
        EXPECT_EQ(first.get("chip") + second.get("chip"), before - 400);
        for (server::Player* player : {&first, &second}) ask(*player, "play.ready");
        for (int second = 0; second < 3600 && one.result.empty(); ++second)
            for (int frame = 0; frame < 60; ++frame) machineLoop.advance();
        ASSERT_FALSE(one.result.empty()) << "no end in an hour";
        EXPECT_NE(one.result, other.result);
        EXPECT_EQ(first.get("chip") + second.get("chip"), before);
        wins += one.result == "play.win";
    }
    EXPECT_GE(wins, 3) << "the better one";
}

// However a match or the wait for one ends, nobody's stake is lost or doubled.
TEST_F(MatchTest, TheStakeIsNeverLostOrDoubled) {
    server::Player &first = server->create(), &second = server->create();
    const double had = first.get("chip"), stake = 400; // city 3
    auto quiet = [](const Record&) {};
    auto wait = [this](double seconds) {
        for (int frame = 0; frame < 60 * seconds; ++frame) machineLoop.advance();
    };
    auto apply = [&](server::Player& player) {
        server->ask(player, "play.apply", Record::table({{"id", 3}}), quiet);
    };
    const struct {
        const char* name;
        std::function<void()> act;
        double first, second; // what each has won
    } cases[] = {
        {"cancelled", [&] { apply(first), ask(first, "play.cancelApply"), wait(5); }, 0, 0},
        {"asked twice", [&] { apply(first), apply(first), apply(second); }, -stake, -stake},
        {"conceded", [&] { ask(first, "play.give_up"), ask(first, "play.give_up"); }, -stake, stake},
        {"a rematch wanted by one", [&] { server->ask(first, "play.reapply", {}, quiet); }, -stake, stake},
        {"and by the other", [&] { server->ask(second, "play.reapply", {}, quiet); }, -2 * stake, 0},
        {"left for another match", [&] { apply(second), ask(second, "play.cancelApply"); }, 0, 0},
        {"nobody comes to the table", [&] { apply(first), apply(second), wait(70); }, 0, 0},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.name);
        test.act();
        if (std::string(test.name) == "nobody comes to the table") {
            EXPECT_EQ(first.get("chip") + second.get("chip"), 2 * had) << "one of them has won";
            break;
        }
        EXPECT_EQ(first.get("chip") - had, test.first);
        EXPECT_EQ(second.get("chip") - had, test.second);
    }
}

TEST_F(MatchTest, PraiseIsPaidOnceAndForNoMoreShotsThanThereWere) {
    server::Player& player = server->create();
    Record data;
    server->ask(player, "play.apply", Record::table({{"id", 1}}), [&](const Record& reply) { data = reply; });
    ASSERT_TRUE([&] {
        for (int frame = 0; frame < 60 * 4 && !data; ++frame) machineLoop.advance();
        return data["enemy"]["isAI"].flag();
    }()) << "somebody of the house comes";
    ask(player, "play.ready");
    while (ask(player, "play.hit",
               Record::table({{"vigor", 50000}, {"rx", ONE}, {"ry", 0}, {"tx", 0}, {"ty", 0}}))["err"])
        machineLoop.advance();
    ask(player, "play.give_up");
    const double chips = player.get("chip");
    const Record levels =
        Record::table({{"0", Record::list({5, 0, 0, 9})}, {"1", Record::list({0, 0, 0, 0})}});
    const Record report = Record::table({{"praiseInfo", Record::table({{"praiseLevelList", levels}})}});
    for (int time = 0; time < 2; ++time) {
        const Record reply = ask(player, "praise.clubPraiseReward", report);
        EXPECT_EQ(reply["data"]["chipNum"][1], 2) << "one shot at the best level: 2.5 chips";
        EXPECT_EQ(player.get("chip"), chips + 2);
    }
}
