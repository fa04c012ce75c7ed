/*
 * Plays shots on the physics and checks where balls go, which touches are reported and what is
 * refused. A test sets up a table, calls hit() and steps it with update() until a step no longer
 * moves; play() does this to the end, while playUntil() stops at the first touch so that places
 * can be read in mid-shot. Limits are mostly in pixels, so values read from the table are divided
 * by pixel. The last test folds many shots into one number that must match to the bit.
 */
#include "physics/Physics.h"

#include <gtest/gtest.h>

#include <bit>

#include "Playing.h"
#include "physics/Outcome.h"
#include "physics/Rack.h"

namespace pool {

namespace {

// Plays on until balls have met, or one has met a cushion; false when all rest before.
bool playUntil(std::vector<Touch> Step::*touches, Physics& table) {
    // The pointer to member picks which list of the step to watch. Returning at once leaves the
    // table as it is right after that step, and the shot can be stepped on from there.
    for (const Step* step = &table.update(); step->moving; step = &table.update())
        if (!(step->*touches).empty()) return true;
    return false;
}

TEST(Physics, theStrokeFixesHowFarALoneBallRolls) {
    struct {
        int power;
        double shortest, longest; // pixels
    } cases[] = {{1, 2, 20}, {10, 300, 450}, {50, 2.5 * 864, 4 * 864}, {99, 4 * 864, 7 * 864}};
    for (auto& [shown, shortest, longest] : cases) {
        Physics table = tableWith({{0, {-216, 10}}});
        Played played = play(table, {power(shown), ONE, 0});
        EXPECT_GT(played.travel, shortest) << shown;
        EXPECT_LT(played.travel, longest) << shown;
        for (auto& touch : played.cushions) EXPECT_LE(touch.speed / pixel, 2151);
    }
}

// The cue ball stands 100 pixels before an object ball and far from the rails.
TEST(Physics, spinCarriesTheCueBallOnOrBackAndACentreHitStopsIt) {
    struct {
        double tip;
        double least, most; // pixels in the shot's direction, as the object ball is first touched by a rail
    } cases[] = {{-1, 40, 400}, {0, 0, 5}, {1, -400, -40}};
    for (auto& [tip, least, most] : cases) {
        Physics table = tableWith({{0, {-250, 0}}, {1, {-150, 0}}});
        table.hit({power(50), ONE, 0, 0, int(tip * ONE)});
        ASSERT_TRUE(playUntil(&Step::cushions, table)) << tip;
        // At contact the cue ball is two radii short of the object ball's first place, so adding
        // them back makes 0 the point of contact: positive is beyond it, negative is drawn back.
        double beyond = (table.getPosition(0).x - at(-150, 0).x + 2 * ballRadius) / pixel;
        EXPECT_GE(beyond, least) << tip;
        EXPECT_LE(beyond, most) << tip;
    }
}

TEST(Physics, sideSpinBitesOffTheRail) {
    for (int side : {-1, 0, 1}) {
        Physics table = tableWith({{0, {0, 0}}});
        table.hit({power(50), ONE, 0, side * ONE, 0});
        ASSERT_TRUE(playUntil(&Step::cushions, table)) << side;
        for (int i = 0; i < 20; ++i) table.update();
        // Right spin throws it to the player's right, which is down the table here.
        EXPECT_NEAR(table.getPosition(0).y / pixel, -110 * side, 40 * std::abs(side));
    }
}

// However thin the cut: who is hit, and where both go, is what the aim line showed.
TEST(Physics, shotsGoWhereTheSightSays) {
    // Two radii make 25.92 pixels, so an offset of 25.8 still grazes the ball and the 25.95
    // further down passes it.
    for (double off : {0.0, 5.0, 13.0, 20.0, 25.0, 25.8}) {
        Physics table = tableWith({{0, {-300, 0}}, {5, {100, off}}});
        Sight sight = table.sight(ONE, 0);
        ASSERT_EQ(sight.ball, 5) << off;
        EXPECT_NEAR(length(sight.ballDirection), ONE, 1);
        EXPECT_NEAR(length(sight.cueDirection), ONE, 1);
        EXPECT_NEAR(length(table.getPosition(5) - sight.place), 2 * ballRadius, 1e-6);

        Vec from = table.getPosition(5);
        table.hit({power(99), ONE, 0});
        ASSERT_TRUE(playUntil(&Step::balls, table)) << off;
        // One step more, so that the struck ball has left its place and a direction can be taken.
        table.update();
        Vec went = direction(table.getPosition(5) - from) * ONE;
        EXPECT_NEAR(went.x, sight.ballDirection.x, 20) << off;
        EXPECT_NEAR(went.y, sight.ballDirection.y, 20) << off;
    }
    Physics table = tableWith({{0, {-300, 0}}, {5, {100, 25.95}}});
    EXPECT_FALSE(table.sight(ONE, 0).ball); // a hair's breadth past it, to the rail
    EXPECT_NEAR(table.sight(ONE, 0).place.x / pixel, 432 - 12.96, 0.01);
}

TEST(Physics, aBallAlongTheRailDropsOrRattlesOut) {
    for (int x : {-1, 1}) {
        for (int y : {-1, 1}) {
            for (int shown : {12, 40, 99}) {
                auto run = [&](double fromRail) {
                    // A ball lying against the rail has its centre about 203 pixels from the
                    // middle line, so fromRail counts from touching: 1 gives 202 and 12 gives 191.
                    Physics table = tableWith({{0, {0, y * (203.0 - fromRail)}}});
                    return play(table, {power(shown), x * ONE, 0});
                };
                Played close = run(1);
                ASSERT_TRUE(close.isPotted(0)) << x << y << shown;
                EXPECT_GT(close.cushions.at(0).other, 5) << "by way of a jaw";
                Played far = run(12);
                ASSERT_FALSE(far.cushions.empty());
                // Further out the ball may still drop, but not directly: it has to rattle over
                // more than two cushion touches first.
                EXPECT_TRUE(!far.isPotted(0) || far.cushions.size() > 2);
            }
        }
    }
}

TEST(Physics, aBounceIsReportedOnceAndTheFasterBallFirst) {
    Physics table = tableWith({{0, {-100, 0}}, {3, {0, 0}}});
    Played played = play(table, {power(30), ONE, 0});
    ASSERT_FALSE(played.balls.empty());
    EXPECT_EQ(played.balls[0].ball, 0);
    EXPECT_EQ(played.balls[0].other, 3);
    EXPECT_GT(played.balls[0].speed / pixel, 500);
    EXPECT_EQ(played.cushions.at(0).ball, 3);
    EXPECT_EQ(played.cushions[0].other, 4);

    // Along a rail there is nothing to report, and with spin into the rail there is one bounce.
    for (int side : {0, 1}) {
        table = tableWith({{0, {-300, 203}}});
        // side * 300 turns the aim slightly into the rail, and -ONE gives the forward spin that
        // keeps pressing the ball there; that must still count as one touch.
        played = play(table, {power(5), ONE, side * 300, 0, -ONE});
        EXPECT_EQ(played.cushions.size(), side) << side;
    }
}

TEST(Physics, anUntouchedRackKeepsItsPlacesAndAStruckOneBursts) {
    Physics table;
    table.init(rack());
    Played played = play(table, {power(50), 0, ONE});
    EXPECT_EQ(played.balls.size(), 0);
    for (int i = 1; i < Physics::ballCount; ++i) EXPECT_EQ(table.getPosition(i), rack()[i]);

    ASSERT_TRUE(table.freeBall(at(-216, 0).x, 0, 0));
    played = play(table, {power(99), ONE, 0});
    int moved = 0;
    for (int i = 1; i < Physics::ballCount; ++i)
        moved += length(table.getPosition(i) - rack()[i]) > 30 * pixel;
    EXPECT_GE(moved, 12);
}

// Else every match would open with the same break.
TEST(Physics, aRackByHandBreaksDifferentlyEachTime) {
    Dice dice;
    std::set<std::vector<int>> breaks;
    for (int n = 0; n < 20; ++n) {
        Physics table;
        table.init(rack([&] { return dice.number(0, 1000) / 1000.0; }));
        // Setting each ball down where it already stands succeeds only if it overlaps no other, so
        // this shows that the random rack has no balls inside one another.
        for (int i = 0; i < Physics::ballCount; ++i)
            EXPECT_TRUE(table.freeBall(table.getPosition(i).x, table.getPosition(i).y, i)) << i;
        const Outcome outcome = playOut(table, {power(85), ONE, 0});
        EXPECT_EQ(outcome.first, 1);
        EXPECT_TRUE(outcome.cushion);
        EXPECT_GT(outcome.seconds, 1);
        breaks.insert(outcome.potted);
    }
    // Breaks are told apart just by the list of potted balls, so many different ones can count as
    // one; hence the low bar of 5 out of 20.
    EXPECT_GT(breaks.size(), 4u);
}

TEST(Physics, randomShotsEndWithEveryBallInItsPlace) {
    Dice dice;
    for (int n = 0; n < 1000; ++n) {
        Physics table = dice.table(dice.number(1, 16));
        std::array<bool, Physics::ballCount> wasInPlay;
        for (int i = 0; i < Physics::ballCount; ++i) wasInPlay[i] = table.isInPlay(i);
        Played played = play(table, dice.shot());
        // 1200 steps are far below the 10000 at which play() gives up, so a shot that doesn't come
        // to rest fails here.
        ASSERT_LT(played.steps, 20 * 60) << n;
        for (int i = 0; i < Physics::ballCount; ++i) {
            ASSERT_EQ(table.isInPlay(i), wasInPlay[i] && !played.isPotted(i)) << n;
            // Free to stand where it stands: on the table, clear of all other balls and cushions.
            Vec place = table.getPosition(i);
            ASSERT_TRUE(!table.isInPlay(i) || table.freeBall(place.x, place.y, i)) << n << " ball " << i;
        }
    }
}

TEST(Physics, aBallInHandNeedsRoom) {
    struct {
        Vec place;
        bool free;
    } cases[] = {{{-419, -202}, true},   {{419, 201}, true},  {{0, 0}, false},   {{25, 0}, false},
                 {{26, 0}, true},        {{0, 212}, true},    {{0, 217}, false}, {{440, 0}, false},
                 {{425, 210}, true},     {{446, 232}, false}, {{0, 300}, false}, {{430, 150}, false},
                 {{100, 228.95}, false}, // a line behind the rail
                 {{9000, 9000}, false}};
    // Ball 1 stands in the middle, so along x a centre needs 25.92 pixels: 25 is refused and 26 is
    // free. At x = 0 the mouth of the middle pocket lets a ball stand at 212, past the 203 of the
    // plain rail.
    for (auto& [place, free] : cases) {
        Physics table = tableWith({{0, {-200, 0}}, {1, {0, 0}}});
        Vec before = table.getPosition(0), wanted = at(place.x, place.y);
        EXPECT_EQ(table.freeBall(wanted.x, wanted.y, 0), free) << place.x << " " << place.y;
        EXPECT_EQ(table.getPosition(0), free ? wanted : before);
    }
}

TEST(Physics, aPottedBallComesBackOnlyWhenPlaced) {
    Physics table = tableWith({{0, {0, 100}}});
    EXPECT_TRUE(play(table, {power(20), 0, ONE}).isPotted(0));
    EXPECT_GT(table.getPosition(0).y / pixel, 210); // where it fell
    // A cleared bit means in play, so 0xfffe claims that ball 0 is there; the flag alone must not
    // bring it back.
    table.updateMapFlag(0xfffe);
    EXPECT_EQ(play(table, {power(20), 0, ONE}).steps, 0);
    EXPECT_TRUE(table.freeBall(0, 0, 0));
    EXPECT_GT(play(table, {power(20), 0, ONE}).steps, 0);
}

TEST(Physics, whatCannotBePlayedIsRefusedOrPutRight) {
    Physics table = tableWith({{0, {0, 0}}, {1, {0, 0}}, {2, {5, 0}}, {3, {9000, -70000}}, {4, {432, 0}}});
    EXPECT_EQ(play(table, {power(50), 0, 0}).steps, 0);
    EXPECT_EQ(play(table, {-5, ONE, 0}).steps, 0);
    EXPECT_TRUE(std::isfinite(table.sight(0, 0).place.x));
    EXPECT_FALSE(table.freeBall(0, 100, 16));
    EXPECT_FALSE(table.freeBall(0, 100, -1));

    Played played = play(table, {1 << 30, ONE, ONE, 1 << 30, -(1 << 30)});
    EXPECT_LT(played.steps, 20 * 60);
    for (int i = 0; i < 5; ++i) {
        if (played.isPotted(i)) continue;
        EXPECT_LT(std::abs(table.getPosition(i).x / pixel), 440) << i;
        EXPECT_LT(std::abs(table.getPosition(i).y / pixel), 230) << i;
    }
}

// Referee and players compute the same shot on different machines and builds. Whoever changes the physics on
// purpose changes this number, and the versions that may play each other.
TEST(Physics, isTheSameToTheLastBitEverywhere) {
    uint64_t hash = 14695981039346656037u;
    // Mixes in the raw bits in the manner of FNV-1a, so that a difference too small for any
    // tolerance, or a change in order, gives another number.
    auto add = [&](double value) { hash = (hash ^ std::bit_cast<uint64_t>(value)) * 1099511628211u; };
    Dice dice;
    for (int n = 0; n < 100; ++n) {
        Physics table = dice.table(16);
        if (n % 10 == 0) table.init(rack());
        Played played = play(table, dice.shot());
        // Packs each pair into one value: ball 3 against 12 gives 312.
        for (auto* touches : {&played.balls, &played.cushions, &played.pockets})
            for (auto& touch : *touches) add(touch.ball * 100 + touch.other), add(touch.speed);
        for (int i = 0; i < Physics::ballCount; ++i) {
            add(table.getPosition(i).x), add(table.getPosition(i).y);
            add(table.getRotate(i).w), add(table.getRotate(i).z);
        }
    }
    EXPECT_EQ(hash, 1142527777920682746u);
}

} // namespace

} // namespace pool
