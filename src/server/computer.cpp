#include "server/computer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>

#include "physics/Ai.h"
#include "physics/Outcome.h"
#include "server/GameServer.h"
#include "session/tableMessages.h"

namespace server {

namespace {

using tableMessages::Pair;

class Computer : public std::enable_shared_from_this<Computer> {
public:
    Computer(Player& player, double skill)
        : player_(player), skill_(skill), agent_(std::make_shared<RtAgent>(player.agent, "computer")) {}

    void hear(const Record& push) {
        const std::string cmd = push["cmd"].text();
        if (cmd == "play.hit") {
            if (auto shot = tableMessages::shotOf(push)) watch(*shot);
        } else if (cmd == "play.free_ball") {
            if (auto place = tableMessages::pairOf(push)) table_.freeBall(place->x, place->y, 0);
        } else if (cmd == "play.playing" || cmd == "play.looking") {
            take(push);
            const std::string detail = push["detail"].text();
            inHand_ = detail == "foul" || detail == "start";
            isBreak_ |= detail == "start";
            if (cmd == "play.playing")
                agent_->wait(std::max(0.0, restsAt_ - now()) + pause(0.6, 1.2), [this] { think(); });
        }
    }

private:
    static constexpr double carryTime = 0.5;

    double now() const { return player_.server.now(); }
    double pause(double shortest, double longest) {
        return shortest + (longest - shortest) * player_.server.chance();
    }
    void ask(const char* cmd, const Record& args) {
        player_.server.ask(player_, cmd, args, [](const Record&) {});
    }

    void take(const Record& push) {
        if (auto places = tableMessages::placesOf(push["map"])) table_.init(*places);
        table_.updateMapFlag(uint16_t(push["mapFlag"].integer()));
        group_ = push["color"].integer();
    }

    // The balls have to rest first, on the players' screens too.
    void watch(const pool::Shot& shot) {
        const pool::Outcome outcome = outcomeOf(shot);
        restsAt_ = now() + outcome.seconds;
        isBreak_ &= !outcome.first; // a rack that nobody has touched is still to be broken
    }

    pool::Targets targets() const {
        pool::Targets balls;
        for (int ball = 1; ball < pool::Physics::ballCount; ++ball)
            if (ball != 8 && table_.isInPlay(ball) && (group_ == 0 || (ball < 8) == (group_ == 7)))
                balls.push_back(ball);
        return balls.empty() ? pool::Targets{8} : balls;
    }

    pool::Outcome outcomeOf(const pool::Shot& shot) const {
        pool::Physics copy = table_;
        return pool::playOut(copy, shot);
    }
    static pool::Shot turned(pool::Shot shot, double by) {
        const double angle = std::atan2(shot.aimy, shot.aimx) + by;
        shot.aimx = int(std::ceil(std::cos(angle) * ONE));
        shot.aimy = int(std::ceil(std::sin(angle) * ONE));
        return shot;
    }

    // People miss by a hair, not by nonsense: three of five open shots in the first city, one of ten in the
    // last.
    pool::Shot miss(const pool::Shot& shot) {
        auto error = [this](double width) {
            return std::normal_distribution<>(0, width)(player_.server.random);
        };
        pool::Shot missed = turned(shot, error(0.016 - 0.0149 * skill_));
        missed.force =
            std::clamp(int(shot.force * (1 + error(0.05 - 0.036 * skill_))), 2000, T_PHYSICS::HIT_MAX);
        return missed;
    }
    // Beginners see every other time that they would lose the match with it, the best each time.
    pool::Shot missWithCare(const pool::Shot& shot) {
        const pool::Shot missed = miss(shot);
        if (player_.server.chance() < 0.5 * (1 - skill_)) return missed;
        const pool::Outcome outcome = outcomeOf(missed);
        const bool isLost = outcome.isPotted(8) && (targets() != pool::Targets{8} || outcome.isPotted(0));
        return isLost ? miss(shot) : missed;
    }

    // From 0 to 2: a shot that still pots with a little less care on either side takes no thought.
    int easeOf(const pool::Shot& shot) const {
        const pool::Targets own = targets();
        return int(std::ranges::count_if(std::array{-0.006, 0.006}, [&](double error) {
            const pool::Outcome outcome = outcomeOf(turned(shot, error));
            return !outcome.isPotted(0) &&
                   std::ranges::any_of(own, [&](int ball) { return outcome.isPotted(ball); });
        }));
    }

    void think() {
        pool::Shot shot;
        if (isBreak_ && inHand_) {
            shot = {
                .force = int(T_PHYSICS::HIT_MAX * pause(0.8, 1)), .aimx = ONE, .aimy = int(pause(-300, 300))};
        } else if (inHand_) {
            const pool::PlacedShot placed = pool::positFreeBall(table_, targets(), false);
            carry(placed.place);
            table_.freeBall(int(placed.place.x), int(placed.place.y), 0);
            shot = placed.shot;
        } else {
            shot = pool::doAI(table_, targets());
        }
        const int ease = easeOf(shot);
        agent_->wait(pause(0.8, 1.6) * (2 - ease) + (inHand_ ? carryTime : 0),
                     [this, shot = missWithCare(shot), ease] { aim(shot, size_t(ease)); });
    }

    // The hand takes the cue ball there in steps that the opponent sees.
    void carry(pool::Vec to) {
        constexpr int steps = 5;
        const pool::Vec from = table_.getPosition(0);
        for (int i = 1; i <= steps; ++i) {
            const pool::Vec at = from + (to - from) * (double(i) / steps);
            agent_->wait(carryTime * i / steps, [this, at] {
                ask("play.free_ball", tableMessages::messageOf(Pair{int(at.x), int(at.y)}));
            });
        }
    }

    // From a glance beside it to the line.
    void aim(const pool::Shot& shot, size_t look) {
        constexpr double glances[] = {0.5, -0.2, 0.12, 0.05, 0};
        if (look == std::size(glances)) {
            agent_->wait(pause(0.3, 0.9), [this, shot] { strike(shot); });
            return;
        }
        const pool::Shot glance = turned(shot, glances[look]);
        ask("play.move_subline", tableMessages::messageOf(Pair{glance.aimx, glance.aimy}));
        if (look == 3) ask("play.tech_ball", tableMessages::messageOf(Pair{shot.spinx, shot.spiny}));
        agent_->wait(pause(0.2, 0.5), [this, shot, look] { aim(shot, look + 1); });
    }

    void strike(const pool::Shot& shot) {
        const pool::Vec place = table_.getPosition(0);
        Record hit = tableMessages::messageOf(shot);
        hit.set("px", place.x);
        hit.set("py", place.y);
        hit.set("isAI", true);
        watch(shot);
        ask("play.hit", hit);
    }

    Player& player_;
    const double skill_;
    std::shared_ptr<RtAgent> agent_;
    pool::Physics table_;
    int group_ = 0;
    bool inHand_ = false, isBreak_ = false;
    double restsAt_ = 0;
};

} // namespace

std::function<void(const Record&)> newComputer(Player& player, double skill) {
    auto computer = std::make_shared<Computer>(player, skill);
    return [computer](const Record& push) { computer->hear(push); };
}

} // namespace server
