#pragma once

#include <optional>
#include <string>

#include "Play.h"

// Levels of the master road: shots that lead to each other, each with a halo where the cue ball stopped.
namespace maps {

struct Range {
    double low, high;
    bool contains(double value) const { return low <= value && value <= high; }
};

// What a shot looks like, in degrees and pixels.
struct Kind {
    enum Pocket { anyPocket, corner, middle };
    enum Way { direct, bank, combination, twoBalls, leftBall };

    Range cut{0, 25};        // between the ways of both balls
    Range far{150, 330};     // from the cue ball to the object ball
    Range toPocket{60, 330}; // from there to the pocket
    Pocket pocket = anyPocket;
    Range power{12, 42}; // of 99
    std::vector<double> spins{0};
    Range rails{0, 1}; // that the cue ball touches
    Range run{0, 420}; // from the contact to where it stops
    int ahead = 0;     // 1: it stops further on in the way of the shot, -1: back towards where it came from
    bool atRail = false;
    double margin = 1; // of what is asked of the others: some shots are never easy
    Way way = direct;
    int teachArea = 0;       // of the spin panel
    bool toTheRight = false; // where the cue points as a level begins: it covers none of the balls
};

struct Recipe {
    const char* name;
    std::vector<Kind> shots;
};

struct Step {
    std::map<int, int> pots;
    Shot shot;
    int first = 0; // the ball that the cue ball meets
    Vec ball;      // where that one lies
    Vec ghost;     // what the coach aims at
    Vec halo;
    double margin = 0; // degrees to either side
    double rotationRange = 0;
    int powerRange = 0, teachArea = 0;
};

struct Level {
    std::string name;
    double radius = 0; // of the halo
    Places places;
    std::vector<Step> steps;
    double fault = 0; // how far from a shot that a player would choose
};

// Every shot allows at least so many degrees of error to either side.
std::optional<Level> makeLevel(const Recipe& recipe, double radius, double margin, Random& random);

struct Shares {                    // of the tries
    double passes = 0, medals = 0; // a medal: each step ends in the inner ring
};
// Of a player who does what the coach shows, and aims anew from where their cue ball lies.
Shares sharesOf(const Level& level, const Player& player, int tries, Random& random);

// The least that the light for the force accepts on either side, in steps of the power bar: people err by it.
inline constexpr int leastPowers = 3;
// Whether the shot does what is asked for with all of these forces.
bool isSafe(const std::map<int, int>& pots, const Physics& table, const Shot& shot);
// What the lights accept.
void setTolerances(Level& level, Random& random);

} // namespace maps
