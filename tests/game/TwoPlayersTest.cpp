#include <gtest/gtest.h>

#include <algorithm>
#include <numbers>
#include <random>

#include "game/cue/Net_cue.h"
#include "host/makeCurrent.h"
#include "physics/Ai.h"
#include "support/GameTest.h"

namespace {

// Two phones against each other, each with a player who taps and pulls, on a line of its own.
class TwoPlayersTest : public GameTest {
protected:
    struct Seat {
        Device* phone = nullptr;
        BadLine* line = nullptr;
        server::Player* player = nullptr;
        double asleepUntil = 0;
        void enter() const { makeCurrent(phone->app); }
    };
    std::array<Seat, 2> seats;

    void SetUp() override {
        GameTest::SetUp();
        line.emplace(*server);
        switchOn();
        sit(0, *device, *line);
        otherLine_.emplace(*server);
        otherPhone_.emplace(folder.path() / "other device", otherLine_->gatePort());
        install(*otherPhone_);
        sit(1, *otherPhone_, *otherLine_);
    }
    void TearDown() override {
        EXPECT_EQ(otherPhone_->loop.errors(), 0);
        makeCurrent(otherPhone_->app);
        otherPhone_.reset();
        GameTest::TearDown();
    }

    void frame() override {
        if (!seats[0].phone) return GameTest::frame();
        machineLoop.advance();
        App& before = App::current();
        for (Seat& seat : seats) {
            if (!seat.phone || machineLoop.now() < seat.asleepUntil) continue;
            seat.enter();
            if (std::exchange(seat.asleepUntil, 0) > 0) the<Input>().evResume();
            seat.phone->frame();
        }
        makeCurrent(before);
    }

    bool isAsleep() const { return seats[0].asleepUntil > 0 || seats[1].asleepUntil > 0; }
    // Whether it is so on the screens of both.
    template <class Condition>
    bool both(Condition condition) {
        return std::ranges::all_of(seats, [&](const Seat& seat) {
            seat.enter();
            return condition(seat);
        });
    }

    // How the match stands, as the server has it for this player; nothing when it is over.
    Record state(const Seat& seat) {
        Record state;
        if (seat.player->get("staked") > 0) // else the question alone would tell how it ended
            server->ask(*seat.player, "play.reline", {}, [&](const Record& reply) { state = reply; });
        return state;
    }
    bool showsTheTable(const Seat& seat) {
        const Record state = this->state(seat);
        return seat.asleepUntil > 0 || !state || showsTable(state);
    }

    // Both see the cue at the same angle.
    bool pointsAlike() {
        std::vector<double> angles;
        if (!isAsleep())
            both([&](const Seat& seat) {
                if (state(seat) && isThere("nod_contentGame_cueBall"))
                    angles.push_back(part("nod_contentGame_cueBall").getNode()->rotation);
                return true;
            });
        return angles.size() < 2 ||
               std::abs(std::remainder(angles[0] - angles[1], 2 * std::numbers::pi)) < 0.01;
    }

    void playOn(const Seat& seat) {
        if (seat.asleepUntil > 0 || isShown("CSD_resultBg") || !isThere("nod_powerBar") || !isTurn()) return;
        EXPECT_TRUE(until([&] { return both([&](auto& one) { return showsTheTable(one); }); }));
        EXPECT_TRUE(until([this] { return pointsAlike(); }));
        seat.enter();
        const Record state = this->state(seat);
        if (!state || !isTurn()) return;
        const pool::Physics table = tableOnScreen();
        shoot(pool::doAI(table, targetsOf(table, state["color"].integer())), table.getPosition(0));
    }
    void trouble() {
        Seat& seat = seats[dice_() % 2];
        seat.line->late = dice_() % 3 * 0.5;
        switch (dice_() % 5) {
            case 0:
            case 1:
                return seat.line->cut();
            case 2:
                return seat.line->fallSilent(double(dice_() % 15));
            case 3:
                if (seat.asleepUntil > 0) return;
                seat.enter();
                the<Input>().evPause();
                seat.asleepUntil = machineLoop.now() + (dice_() % 4 ? 20 : dice_() % 1200);
        }
    }

private:
    void sit(size_t index, Device& phone, BadLine& way) {
        Seat& seat = seats[index];
        seat = {&phone, &way};
        setWidth(1136);
        ASSERT_EQ(signIn(), "");
        seat.player = server->find(reply["uid"].text());
        settle(*seat.player);
        the<Cache>().saveValueWithKey("option", "click", true);
        the<UserInfo>().getInfo();
        the<Net_cue>().updateCueList({});
        ASSERT_TRUE(until([] { return the<UserInfo>().getChip() > 0; }));
        the<GameDirector>().moudle("clubReady");
        play(0.5);
    }

    std::optional<BadLine> otherLine_;
    std::optional<Device> otherPhone_;
    std::mt19937 dice_{5};
};

TEST_F(TwoPlayersTest, seeTheSameMatchOnTheWorstOfLines) {
    constexpr double pause = 10;
    auto isReady = [](auto&) {
        return isShown("btn_readyStart_start") && !isLocked() && the<Session>().isOnlogin;
    };
    auto isAtTable = [](auto&) { return isThere("nod_powerBar") && !isShown("CSD_resultBg"); };
    auto isAtResult = [](auto&) { return isShown("CSD_resultBg") && !isLocked(); };
    for (int match = 0; match < 3 && !HasFailure(); ++match) {
        SCOPED_TRACE(match);
        if (both(isReady)) both([&](auto&) { return tap(part("btn_readyStart_start")), true; });
        ASSERT_TRUE(untilLoaded([&] { return both(isAtTable); }));
        double next = machineLoop.now(); // the first trouble comes before the first turn
        for (double end = next + 3600; !both(isAtResult) && machineLoop.now() < end && !HasFailure();) {
            play(0.5);
            for (const Seat& seat : seats) {
                seat.enter();
                if (isThere("btn_role")) tapOn("btn_role");
                playOn(seat);
            }
            if (machineLoop.now() < next) continue;
            next += pause;
            trouble();
        }
        ASSERT_TRUE(until([&] { return !isAsleep() && both(isAtResult); }, 1200));
        play(20);
        int won = 0;
        EXPECT_TRUE(both([&](const Seat& seat) {
            won += isThere("cont_resultSuccessBall_ball");
            return the<UserInfo>().getChip() == seat.player->get("chip");
        }));
        EXPECT_EQ(won, 1);

        // One wants another match, and the other one does, or not. Neither waits for ever.
        seats[0].enter();
        if (isShown("btn_resultBg_right")) tapOn("btn_resultBg_right", 3);
        seats[0].line->cut();
        seats[1].enter();
        tap(part(match % 2 && isShown("btn_resultBg_right") ? "btn_resultBg_right" : "btn_resultBg_left"));
        ASSERT_TRUE(untilLoaded([&] { return both(isReady) || both(isAtTable); }));
    }
}

} // namespace
