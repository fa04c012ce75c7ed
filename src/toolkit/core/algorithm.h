#pragma once

#include <cmath>
#include <functional>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "host/Geometry.h"
#include "host/Record.h"

// The program's one source of chance. A seed makes it repeatable.
class Random {
public:
    explicit Random(unsigned seed) : engine_(seed) {}
    void seed(unsigned number) { engine_.seed(number); }
    double fraction() { return engine_() / 4294967296.0; } // below 1

private:
    std::mt19937 engine_;
};

double randomf(double from, double to);           // without `to`
double variance(double value, double spread);     // from value - spread to value + spread
bool checkRandom(double chance, int scale = 100); // true with a chance of that many in a hundred

template <class T>
const T& randomItem(const std::vector<T>& items) {
    return items.at(static_cast<size_t>(randomf(0, static_cast<double>(items.size()))));
}

template <class T>
void shuffle(std::vector<T>& items, size_t swaps) {
    auto any = [&]() -> T& { return const_cast<T&>(randomItem(items)); };
    for (size_t i = 0; i < swaps; ++i) std::swap(any(), any());
}
template <class T>
void shuffle(std::vector<T>& items) {
    shuffle(items, items.size());
}

// What lies between two numbers, or between the numbers of two tables: at 0 the first, at 1 the second. An
// entry that the second lacks stays.
Record linearInterval(double position, const Record& from, const Record& to);

// Floor and remainder: -5 and 3600 give -1 and 3595.
inline std::pair<double, double> divmod(double a, double b) {
    double whole = std::floor(a / b);
    return {whole, a - whole * b};
}

// The decimal digit at a place: 0 is the units.
inline int digit(double number, int place) {
    return static_cast<int>(std::fmod(std::floor(number / std::pow(10, place)), 10));
}

// Row and column of an item, all counted from 1.
inline std::pair<int, int> rowline(int index, int width) {
    return {(index + width - 1) / width, (index - 1) % width + 1};
}

std::string getHHMMSS(double seconds); // 3725: 01:02:05
std::string getMMSS(double seconds);   // 3725: 62:05

// A thing that falls and bounces, losing half its speed each time, until it rests on the ground. y grows
// downward; speeds are units a second.
struct Falling {
    double ground = 0;
    Point place, speed;
    double gravity = 0;
};
// For `everyFrame`, whose timer the caller cancels when the thing has stopped.
std::function<void(double time, double step)> generateDropPositionWithGravity(
    Falling thing, std::function<void(Point)> setPosition, std::function<void()> stopped = {});
