#include "toolkit/core/algorithm.h"

#include <fmt/format.h>

#include "host/App.h"

double randomf(double from, double to) {
    return from + the<Random>().fraction() * (to - from);
}

double variance(double value, double spread) {
    return randomf(value - spread, value + spread);
}

bool checkRandom(double chance, int scale) {
    return std::floor(randomf(0, 100)) >= scale - chance;
}

std::string getHHMMSS(double seconds) {
    auto [hours, rest] = divmod(seconds, 3600);
    return fmt::format("{:02.0f}:{}", hours, getMMSS(rest));
}

std::string getMMSS(double seconds) {
    auto [minutes, rest] = divmod(seconds, 60);
    return fmt::format("{:02.0f}:{:02.0f}", minutes, rest);
}
