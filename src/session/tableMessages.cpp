#include "session/tableMessages.h"

#include <algorithm>
#include <cmath>

namespace tableMessages {

namespace {
constexpr int furthest = 2 * ONE; // of anything that lies on a table, or beside it
}

Record mapOf(const pool::Physics& table) {
    Record map = Record::list();
    for (int ball = 0; ball < pool::Physics::ballCount; ++ball) {
        const pool::Vec place = table.getPosition(ball);
        map.append(place.x);
        map.append(place.y);
    }
    return map;
}

std::optional<Places> placesOf(const Record& map) {
    Places places;
    if (map.size() < 2 * places.size()) return {};
    for (size_t ball = 0; ball < places.size(); ++ball) {
        const Record &x = map.items()[2 * ball], &y = map.items()[2 * ball + 1];
        if (!x.isNumber() || !y.isNumber()) return {};
        places[ball] = {std::clamp<double>(x.number(), -furthest, furthest), // a potted one may lie anywhere
                        std::clamp<double>(y.number(), -furthest, furthest)};
    }
    return places;
}

Record messageOf(const pool::Shot& shot) {
    return Record::table({{"vigor", shot.force},
                          {"rx", shot.aimx},
                          {"ry", shot.aimy},
                          {"tx", shot.spinx},
                          {"ty", shot.spiny}});
}

std::optional<pool::Shot> shotOf(const Record& message) {
    const auto aim = pairOf(message, "rx", "ry"), spin = pairOf(message, "tx", "ty");
    if (!aim || !spin || (aim->x == 0 && aim->y == 0) || !message.has("vigor")) return {};
    const int force = std::clamp(message["vigor"].integer(), 0, T_PHYSICS::HIT_MAX);
    return pool::Shot{force, aim->x, aim->y, spin->x, spin->y};
}

std::optional<Pair> pairOf(const Record& message, const char* x, const char* y) {
    if (!message.has(x) || !message.has(y)) return {};
    const double a = message[x].number(NAN), b = message[y].number(NAN);
    if (!(std::abs(a) <= furthest && std::abs(b) <= furthest)) return {};
    return Pair{int(a), int(b)};
}

Record messageOf(Pair pair) {
    return Record::table({{"x", pair.x}, {"y", pair.y}});
}

} // namespace tableMessages
