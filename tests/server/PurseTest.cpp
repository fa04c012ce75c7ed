#include <cmath>

#include "support/RulesTest.h"

namespace {

using PurseTest = RulesTest;

// Whoever has lost everything sits at a table again the same day: the sign-in pays for the first club, on the
// last day of its round by way of the exchange, and the ladder is free.
TEST_F(PurseTest, AnEmptyPurseIsNotTheEnd) {
    server::Player& player = server->create();
    auto isRefused = [&](const char* cmd) {
        Record refusal;
        server->ask(player, cmd, Record::table({{"id", 1}}),
                    [&](const Record& reply) { refusal = reply["err"]; });
        const bool refused = bool(refusal);
        ask(player, "play.cancelApply");
        return refused;
    };
    for (int day = 1; day <= 7; ++day, ++server->daysAhead) {
        SCOPED_TRACE(day);
        for (const char* currency : {"chip", "gem"}) player.record.set(currency, 0);
        EXPECT_TRUE(isRefused("play.apply"));
        EXPECT_FALSE(isRefused("play.applyLadder"));
        ask(player, "userProfile.getCheckinResult", Record::table({{"stars", 1}}));
        if (player.get("gem") > 0)
            ask(player, "recharge.exchange", Record::table({{"rechargeID", "16303001"}}));
        EXPECT_FALSE(isRefused("play.apply"));
    }
}

TEST_F(PurseTest, AGameOverMidnightLeavesTheNewDaysSignIn) {
    server::Player& player = server->create();
    ask(player, "userProfile.getCheckinInfo");
    for (int days = 1; days <= 3; ++days, ++server->daysAhead) {
        if (days == 1) ++server->daysAhead;
        ask(player, "userProfile.getCheckinResult", Record::table({{"stars", 1}}));
        EXPECT_EQ(player.record["checkin"]["times"], Record(days));
    }
}

// Levels of a cue, whatever they were paid in, and matches that were played to their end.
TEST_F(PurseTest, TasksCountWhatTheirTextsSay) {
    constexpr const char* cue = "10401001";
    server::Player &player = server->create(), &other = server->create();
    auto done = [](const server::Player& who, const char* kind) {
        return who.record["mainTasks"]["done"][kind].integer();
    };
    ask(player, "userProfile.setInitialCue", Record::table({{"cueID", cue}}));
    auto levelsAfter = [&](double paid) {
        ask(player, "cue.cueLevelUp", Record::table({{"cueID", cue}, {"exp", paid}}));
        return done(player, "cueLevel");
    };
    for (int payment = 1; payment < 10; ++payment) EXPECT_EQ(levelsAfter(1), 0);
    EXPECT_EQ(levelsAfter(1), 1);
    EXPECT_EQ(levelsAfter(10 + 20), 3);
    const double chips = player.get("chip");
    EXPECT_EQ(levelsAfter(std::nan("")), 3);
    EXPECT_EQ(player.get("chip"), chips);

    for (server::Player* one : {&player, &other})
        server->ask(*one, "play.applyLadder", {}, [](const Record&) {});
    for (server::Player* one : {&player, &other}) ask(*one, "play.ready");
    ask(player, "play.give_up");
    for (server::Player* one : {&player, &other})
        EXPECT_EQ(done(*one, "match"), 1) << "without a line nobody gives up: they were cut off";

    const Record two = Record::table({{"type", "winRate"}, {"num", 2}}); // in a row
    writeTemplate("clubTask.clubTask_1", Record::table({{"taskData", two}}));
    player.record.at("clubTasks").set("1", Record::table({{"clubTaskId", "1"}, {"num", 0}}));
    for (bool won : {true, false, true, true, false})
        player.did("match", Record::table({{"won", won}, {"city", 1}}));
    EXPECT_EQ(player.record["clubTasks"]["1"]["num"], 2) << "a streak stays until it is rewarded";
    EXPECT_EQ(ask(player, "task.resetClubTask", Record::table({{"clubId", 1}}))["err"], 170301);
}

} // namespace
