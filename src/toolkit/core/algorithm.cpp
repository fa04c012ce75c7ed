/*
 * Draws random numbers from the shared `Random`, formats times, blends records and steps a
 * bouncing fall. The chance functions here go through `randomf`, so the seed decides their
 * sequence. The blend walks nested tables by recursion, and the fall is a function that keeps its
 * own state between frames.
 */
#include "toolkit/core/algorithm.h"

#include <fmt/format.h>

#include <stdexcept>

#include "host/App.h"

double randomf(double from, double to) {
    return from + the<Random>().fraction() * (to - from);
}

double variance(double value, double spread) {
    return randomf(value - spread, value + spread);
}

bool checkRandom(double chance, int scale) {
    // The draw is a whole number from 0 to 99. A chance of 30 is met by 70 to 99, thirty values of
    // the hundred.
    return std::floor(randomf(0, 100)) >= scale - chance;
}

std::string getHHMMSS(double seconds) {
    auto [hours, rest] = divmod(seconds, 3600);
    return fmt::format("{:02.0f}:{}", hours, getMMSS(rest));
}

std::string getMMSS(double seconds) {
    auto [minutes, rest] = divmod(seconds, 60);
    // Floored first, because the format alone would round 59.7 up to 60.
    return fmt::format("{:02.0f}:{:02.0f}", minutes, std::floor(rest));
}

Record linearInterval(double position, const Record& from, const Record& to) {
    // A quarter of the way from 10 to 20 is 7.5 + 5 = 12.5. Where `to` has no number, `from`
    // stands in for it and the value stays.
    if (from.isNumber()) return (1 - position) * from.number() + position * to.number(from.number());
    if (!from.isTable()) {
        const char* kinds[] = {"nothing", "truth", "number", "text"};
        throw std::invalid_argument(std::string(kinds[int(from.kind())]) + " Interval not supported.");
    }
    Record between = Record::table();
    for (size_t i = 0; i < from.size(); ++i)
        between.append(linearInterval(position, from.items()[i], to[double(i + 1)]));
    for (auto& field : from.fields()) {
        auto* number = std::get_if<double>(&field.key);
        const Record& other = number ? to[*number] : to[field.name()];
        between.setKey(field.key, linearInterval(position, field.value, other));
    }
    return between;
}

std::function<void(double, double)> generateDropPositionWithGravity(Falling thing,
                                                                    std::function<void(Point)> setPosition,
                                                                    std::function<void()> stopped) {
    // Place, speed and rest live in the closure, so a copy of the function falls on its own.
    return [=, rests = false](double, double step) mutable {
        if (rests) return;
        thing.place.x += thing.speed.x * step;
        thing.place.y += thing.speed.y * step;
        thing.speed.y += thing.gravity * step;
        // Only a thing moving down lands; one on its way up is let through. With gravity 600 and a
        // step of 0.02 the limit for resting is 48: an impact at 60 bounces up at 30, one at 30
        // comes to rest.
        if (thing.place.y > thing.ground && thing.speed.y >= 0) {
            // Under strong gravity, bounces of a few frames would go on for ever.
            rests = thing.speed.y < std::max(10.0, 4 * thing.gravity * step);
            thing.place.y = thing.ground;
            thing.speed.y /= -2;
        }
        setPosition(thing.place);
        if (rests && stopped) stopped();
    };
}
