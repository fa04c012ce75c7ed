/*
 * Sets up small tables, lets the AI choose a shot and plays that shot out to see what it does.
 * Where the cue ball is already on the table, doAI gives the shot; with the ball in hand,
 * positFreeBall gives a place as well, and freeBall has to put the cue ball there before the shot
 * is played. The results come from play, which lists the touches, or from playOut, which sums the
 * shot up in an Outcome.
 */
#include "physics/Ai.h"

#include <gtest/gtest.h>

#include "Playing.h"
#include "physics/Outcome.h"
#include "physics/Rack.h"

namespace pool {

namespace {

const Targets low{1, 2, 3, 4, 5, 6, 7}, all{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};

TEST(Ai, potsWhatCanBePotted) {
    struct {
        std::map<int, Vec> balls;
        Targets targets;
        int expected;
    } cases[] = {
        {{{0, {-200, 0}}, {8, {300, 100}}, {3, {200, 150}}, {12, {-100, -150}}}, low, 3},
        {{{0, {100, 50}}, {8, {300, 100}}, {12, {-300, 0}}}, {8}, 8},
    };
    for (auto& [balls, targets, expected] : cases) {
        Physics table = tableWith(balls);
        Played played = play(table, doAI(table, targets));
        EXPECT_TRUE(played.isPotted(expected));
        EXPECT_FALSE(played.isPotted(0));
    }
}

TEST(Ai, leavesTheEightInFrontOfItsPocketWhileOneOfItsOwnIsThere) {
    // Seen from the cue ball the 3 and the 8 lie almost on one line, with slopes 104/220 = 0.47
    // and 194/400 = 0.49, so a plain full hit on the 3 drives it on towards the 8.
    Physics table = tableWith({{0, {0, -4}}, {3, {220, 100}}, {8, {400, 190}}});
    EXPECT_FALSE(play(table, doAI(table, {3})).isPotted(8));
}

TEST(Ai, findsAWayAroundABallInTheWayWithoutAFoul) {
    const std::map<int, Vec> tables[] = {
        {{0, {-200, 0}}, {12, {-160, 0}}, {8, {100, 100}}, {3, {200, 0}}},
        {{0, {370, -70}}, {8, {200, -60}}, {3, {-300, 0}}},
    };
    for (auto& balls : tables) {
        Physics table = tableWith(balls);
        const Outcome outcome = playOut(table, doAI(table, low));
        EXPECT_EQ(outcome.first, 3);
        EXPECT_FALSE(outcome.isPotted(0));
        // A shot without a foul meets the 3 first, keeps the cue ball up, and then either pots the
        // 3 or brings a ball to a cushion.
        EXPECT_TRUE(outcome.cushion || outcome.isPotted(3));
    }
}

TEST(Ai, playsALegalShotWithTheCueBallInHandWhereNoPotIsThere) {
    // From the middle line every shot at the 3 is a foul or sends the 8 into its pocket.
    Physics table = tableWith({{3, {260, 200}}, {8, {400, 190}}, {10, {60, 100}}});
    const PlacedShot placed = positFreeBall(table, {3}, false);
    ASSERT_TRUE(table.freeBall(placed.place.x, placed.place.y, 0));
    const Outcome outcome = playOut(table, placed.shot);
    EXPECT_EQ(outcome.first, 3);
    EXPECT_TRUE(outcome.cushion);
    EXPECT_FALSE(outcome.isPotted(0) || outcome.isPotted(8));
}

TEST(Ai, placesTheCueBallForAPotAndForTheBreak) {
    struct {
        std::map<int, Vec> balls;
        Targets targets;
        int expected;
    } cases[] = {
        {{{3, {200, 150}}, {12, {-100, -150}}, {8, {0, 0}}}, low, 3},
        {{{8, {433, 206}}}, {8}, 8}, // hangs in the jaws
    };
    for (auto& [balls, targets, expected] : cases) {
        Physics table = tableWith(balls);
        const PlacedShot placed = positFreeBall(table, targets, false);
        ASSERT_TRUE(table.freeBall(placed.place.x, placed.place.y, 0));
        EXPECT_TRUE(play(table, placed.shot).isPotted(expected));
    }

    Physics table = tableWith({});
    table.init(rack());
    const PlacedShot placed = positFreeBall(table, all, true);
    // The place is in table units, so the pixel limit goes through at() first.
    EXPECT_LE(placed.place.x, at(BREAKZEROX, 0).x);
    ASSERT_TRUE(table.freeBall(placed.place.x, placed.place.y, 0));
    Played played = play(table, placed.shot);
    EXPECT_GT(played.balls.size(), 14);
    EXPECT_FALSE(played.isPotted(0));
}

} // namespace

} // namespace pool
