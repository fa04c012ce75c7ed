#pragma once

#include <array>
#include <optional>

#include "host/Record.h"
#include "physics/Physics.h"

// What a match's messages say of the table, for the players and the referee. Nothing comes of a message that
// can't be played.
namespace tableMessages {

using Places = std::array<pool::Vec, pool::Physics::ballCount>;

Record mapOf(const pool::Physics& table); // x and y by ball
std::optional<Places> placesOf(const Record& map);

Record messageOf(const pool::Shot& shot); // {vigor, rx, ry, tx, ty}
std::optional<pool::Shot> shotOf(const Record& message);

// An aim, a spin or a place: whole numbers, also as texts.
struct Pair {
    int x, y;
};
std::optional<Pair> pairOf(const Record& message, const char* x = "x", const char* y = "y");
Record messageOf(Pair pair);

} // namespace tableMessages
