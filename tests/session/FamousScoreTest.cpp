#include "session/FamousScore.h"

#include <gmock/gmock.h>

#include <random>

#include "physics/Rack.h"
#include "session/famousLevel.h"
#include "support/FamousPlayer.h"

using testing::ElementsAre;

namespace {

const FamousRules rules(Record::table({{"basicScore", 100},
                                       {"comboShotScore", Record::list({0, 100, 0})},
                                       {"comboNumberScore", Record::list({0, 100, 0})}}));

FamousCue newCue() {
    FamousCue cue;
    cue.n = 80;
    cue.g = cue.h = 100;
    return cue;
}

// What the balls of a shot bring; no balls: a miss.
std::vector<double> shoot(FamousScore& score, const std::vector<int>& balls) {
    std::vector<double> amounts;
    score.strike(newCue());
    for (int ball : balls) amounts.push_back(score.pot(ball).amount);
    score.rest();
    return amounts;
}

TEST(FamousScore, chainsOfShotsAndOfNumbersPayEachForItself) {
    FamousScore score(rules, 14);
    for (auto [ball, amount] : {std::pair(1, 180), {2, 580}, {3, 780}})
        EXPECT_THAT(shoot(score, {ball}), ElementsAre(amount)) << ball;
    EXPECT_EQ(score.total(), 1540);

    EXPECT_THAT(shoot(score, {}), ElementsAre()); // breaks the chain of shots only
    EXPECT_THAT(shoot(score, {4}), ElementsAre(100 + 300 + 80 + 100));
    EXPECT_THAT(shoot(score, {6, 0, 7}), ElementsAre(100 + 100 + 80 + 100, 0, 100 + 100 + 80 + 100));
    EXPECT_THAT(score.comboList.lg, ElementsAre(ElementsAre(1, 2, 3), ElementsAre(4, 6), ElementsAre(7)));
    EXPECT_THAT(score.comboList.lh, ElementsAre(ElementsAre(1, 2, 3, 4), ElementsAre(6, 7)));
    EXPECT_EQ(score.total(), 1540 + 580 + 380 + 380);
}

TEST(FamousScore, missesTimeOutsAndScratchesCostLives) {
    FamousScore score(rules, 7);
    shoot(score, {1});
    EXPECT_EQ(score.curLife, 7);
    shoot(score, {});
    EXPECT_EQ(score.curLife, 6);
    shoot(score, {2, 0});
    EXPECT_EQ(score.curLife, 4);
    EXPECT_TRUE(score.isFreeBall);
    score.timeOut();
    EXPECT_EQ(score.curLife, 3);
    EXPECT_TRUE(score.isFreeBall);
    for (int lives : {1, 0}) {
        shoot(score, {0});
        EXPECT_EQ(score.curLife, lives);
    }
    EXPECT_EQ(score.step, 7);
}

std::optional<FamousCue> cueOf(const std::string& id) {
    return id == "10401001" ? std::optional(newCue()) : std::nullopt;
}

// The report goes through the wire, and is played again from the places that were dealt.
std::optional<famousLevel::Played> judge(const std::vector<pool::Vec>& rack, int lives, int purchases,
                                         const Record& report) {
    const auto turns = famousLevel::turnsOf(*readJson(writeJson(report)));
    if (!turns) return {};
    return famousLevel::play({famousLevel::tableOf(rack), rules, lives, purchases}, *turns, cueOf);
}

TEST(FamousLevel, theServerComesToTheScoreThatThePlayerHasSeen) {
    std::mt19937 random(5);
    int cleared = 0, scratched = 0;
    for (int balls : {6, 9, 10, 15, 6, 9}) {
        const auto rack = pool::shuffledRack(balls, [&] { return double(random()) / random.max(); });
        FamousPlayer player(famousLevel::tableOf(rack), FamousScore(rules, 14), newCue(), "10401001");
        ASSERT_EQ(player.left().size(), size_t(balls));
        player.play(random, 0.5);
        for (auto& turn : player.turns) scratched += turn.cueBall.has_value();
        const auto played = judge(rack, 14, 0, famousLevel::messageOf(player.turns));
        ASSERT_TRUE(played);
        EXPECT_EQ(played->score.total(), player.score.total());
        EXPECT_EQ(played->score.curLife, player.score.curLife);
        EXPECT_EQ(played->score.comboList.lh, player.score.comboList.lh);
        EXPECT_EQ(played->isCleared, player.left().empty());
        cleared += played->isCleared;
    }
    EXPECT_GT(cleared, 0);
    EXPECT_GT(scratched, 0);
}

TEST(FamousLevel, nobodyReportsWhatCannotHaveBeen) {
    using famousLevel::Turn;
    const auto rack = pool::shuffledRack(6, [] { return 0.5; });
    const pool::Shot miss{.force = 5000, .aimx = -ONE},
        scratch{.force = 30000, .aimx = -23000, .aimy = 23200};
    auto turn = [](std::optional<pool::Shot> shot, std::optional<tableMessages::Pair> cueBall = {}) {
        return Turn{"10401001", shot, cueBall};
    };
    const tableMessages::Pair place{-29491, 0}, outside{60000, 0}, onABall{29600, 0};
    const struct {
        const char* what;
        std::vector<Turn> turns;
        int lives, purchases;
        std::optional<int> left;
    } cases[] = {
        {"a miss", {turn(miss)}, 3, 0, 2},
        {"a scratch, and time to think", {turn(scratch), turn({}, place), turn(miss, place)}, 5, 0, 1},
        {"more lives, when the last was gone", {turn(miss), turn(miss)}, 1, 1, 3},
        {"more lives from the start", {turn(miss)}, 0, 1, 3},
        {"no lives", {turn(miss), turn(miss)}, 1, 0, {}},
        {"a ball in hand without a scratch", {turn(miss, place)}, 3, 0, {}},
        {"a scratch without a ball in hand", {turn(scratch), turn(miss)}, 5, 0, {}},
        {"a ball beside the table", {turn(scratch), turn(miss, outside)}, 5, 0, {}},
        {"a ball on another", {turn(scratch), turn(miss, onABall)}, 5, 0, {}},
        {"a cue of somebody else", {{"10401002", miss, {}}}, 3, 0, {}},
        {"more than anybody plays", std::vector<Turn>(201, turn({})), 14, 200, {}},
    };
    for (const auto& c : cases) {
        const auto played = judge(rack, c.lives, c.purchases, famousLevel::messageOf(c.turns));
        EXPECT_EQ(played ? std::optional(played->score.curLife) : std::nullopt, c.left) << c.what;
    }
    const Record sound = famousLevel::messageOf({turn(miss)});
    for (auto [key, value] :
         {std::pair<const char*, Record>{"times", 2}, {"vigor", 0}, {"rx", "a"}, {"ty", {}}}) {
        Record report = sound;
        report.at(1).at("args").set(key, value);
        EXPECT_FALSE(judge(rack, 3, 0, report)) << key;
    }
}

} // namespace
