#pragma once

#include <array>

// How the shot controls feel.
namespace game_numerica {
inline constexpr size_t SAMP_CNT = 4;                                  // points that smooth a finger's way
inline constexpr std::array<double, 3> slideSpeedList = {0.5, 1, 1.5}; // of the aim, by the player's option
struct Gain {
    double len, rotateRadio;
};
inline constexpr Gain leftLimit = {100, 0.7}, rightLimit = {300, 0.25}; // near the cue ball, and far from it
inline constexpr double gearNum = 0.1;                                  // of the fine-aim wheel
inline constexpr double maxLen = 288;                                   // a full pull of the power bar
inline constexpr int limitForce = 10;   // the power bar shows no smaller number
inline constexpr double cueballR = 155; // of the spin disc
} // namespace game_numerica
