#pragma once

// The lessons and talks that the game goes by. A player's `guide` says which are over; their words stand in
// data/templateData/guide/.
namespace guides {
inline constexpr const char* firstShots = "17001001";
inline constexpr const char* masterShots = "17102005"; // and the first words in the lobby
inline constexpr const char* firstVisit = "17199001";
inline constexpr const char *road = "17002001", *clubs = "17003001", *fame = "17004001";
inline constexpr const char* firstMatch = "17203001"; // in a club
inline constexpr const char* cabinet = "17207001";    // has opened: a mark without words
inline constexpr const char *levelling = "17107001", *fitting = "17107014"; // of a cue
} // namespace guides
