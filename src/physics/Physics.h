#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "physics/Cloth.h"
#include "physics/Collision.h"

// The balls of one table. Everyone who simulates a shot from the same places gets the same result to the last
// bit, on every machine: the referee and both players rely on it.
namespace pool {

// Force 0..HIT_MAX; the direction of the aim; where the tip meets the ball, in ONEs of the spin disc's
// radius, x to the right and y downward (so top spin is negative).
struct Shot {
    int force = 0, aimx = ONE, aimy = 0, spinx = 0, spiny = 0;
};

// What happened in one step.
struct Step {
    bool moving = false; // false: the shot was over before this step
    std::vector<Touch> balls, cushions, pockets;
};

// Where the cue ball would first meet something, and how things would go on from there, in directions of
// length ONE.
struct Sight {
    Vec place, cueDirection;
    std::optional<int> ball;
    Vec ballDirection;
};

class Physics {
public:
    static constexpr int ballCount = 16; // the cue ball is 0

    // Places all balls at rest and in play. Wrong places are put right by the next shot.
    void init(const std::array<Vec, ballCount>& places);
    void updateMapFlag(uint16_t mask); // bit i: ball i is off the table
    // Places a ball at rest, and back in play, if it has room there.
    bool freeBall(int x, int y, int ball);

    // Without an aim, a force or a cue ball in play nothing moves.
    void hit(const Shot& shot);
    // Moves everything on by 1/60 second. The result is valid until the next call.
    const Step& update();

    Vec getPosition(int ball) const { return balls_.at(ball).place; } // whole numbers at rest
    const Quaternion& getRotate(int ball) const { return balls_.at(ball).orientation; }
    bool isInPlay(int ball) const { return balls_.at(ball).isInPlay(); }
    Sight sight(double aimx, double aimy) const;

private:
    struct Contact {
        double time = never;
        int ball = 0;
        std::optional<int> other; // a ball, else the border
        Border border;
    };

    bool isMoving() const;
    void runTick();
    void survey();
    Contact firstContact(double within) const;
    void meet(const Contact& contact);
    bool isNewTouch(int ball, int slot);
    void settle();

    std::array<Ball, ballCount> balls_;
    std::vector<int> moving_;
    std::vector<std::pair<int, int>> neighbours_;
    Step step_;
    int ticks_ = 0; // since the strike
    // By ball, the tick of its last touch with each ball of a higher id and (behind those) each cushion.
    std::array<std::array<int, ballCount + T_WALL.size()>, ballCount> touched_{};
};

} // namespace pool
