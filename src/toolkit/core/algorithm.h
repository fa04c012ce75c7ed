#pragma once

#include <cmath>
#include <random>
#include <string>
#include <utility>
#include <vector>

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
void shuffle(std::vector<T>& items) {
    auto any = [&]() -> T& { return const_cast<T&>(randomItem(items)); };
    for (size_t i = 0; i < items.size(); ++i) std::swap(any(), any());
}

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
