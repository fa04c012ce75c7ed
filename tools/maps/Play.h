#pragma once

#include <map>
#include <random>
#include <set>
#include <utility>
#include <vector>

#include "physics/Physics.h"

// Shots that are tried out. Places are in table pixels, as the maps have them.
namespace maps {

using pool::Physics;
using pool::Shot;
using pool::Vec;

using Places = std::map<int, Vec>; // by ball

inline constexpr double ballSize = 2 * T_PHYSICS::BALL_R * VSCALE / ONE;
inline constexpr int rails = 6; // of the cushions; the others are the jaws of the pockets

class Random {
public:
    explicit Random(unsigned seed) : engine_(seed) {}
    double from(double low, double high);
    int whole(int low, int high) { return low + int(engine_() % unsigned(high - low + 1)); }
    double normal(); // with a standard deviation of 1
    template <class List>
    auto& of(List& list) {
        return list[size_t(whole(0, int(list.size()) - 1))];
    }

private:
    std::mt19937 engine_; // the standard's own distributions differ between libraries
};

// As the game lays the balls out.
Physics tableOf(const Places& places);
Vec placeOf(const Physics& table, int ball);
double degrees(double radians);

struct Played {
    std::map<int, int> pots; // ball to pocket
    std::set<std::pair<int, int>> touches;
    std::map<int, std::vector<int>> cushions; // by ball, in order
    double speed = 0;                         // of the fastest ball that dropped, pixels a second
};
// With `ways` it also keeps where each ball was, sixty times a second.
using Ways = std::map<int, std::vector<Vec>>;
Played play(Physics& table, const Shot& shot, Ways* ways = nullptr);

int forceOf(int power); // steps of the power bar
Shot shotAlong(Vec way, int power, double spin);
Shot turned(const Shot& shot, double degrees);
Shot stronger(const Shot& shot, int powers); // or weaker

// Standard deviations of the errors that somebody makes, in degrees and in steps of the power bar.
struct Player {
    double aim, power;
};
inline constexpr Player steady{0.5, 3}; // for whom the levels are made
Shot erring(const Shot& shot, const Player& player, Random& random);

// A path with few corners that stays within two pixels of the places.
std::vector<Vec> outline(const std::vector<Vec>& places);

} // namespace maps
