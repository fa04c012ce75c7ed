#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>

namespace server {

// What the id of a level says: "10801002" is the second one of the first city, and 108 the mode.
struct LevelPlace {
    int city, number;
};
inline std::optional<LevelPlace> placeOf(const std::string& id, std::string_view mode) {
    const bool isNumber = std::ranges::all_of(id, [](char c) { return c >= '0' && c <= '9'; });
    if (id.size() != 8 || !isNumber || !id.starts_with(mode)) return {};
    return LevelPlace{std::stoi(id.substr(3, 2)), std::stoi(id.substr(5))};
}

} // namespace server
