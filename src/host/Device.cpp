/*
 * Answers each question afresh from SDL, the C library or Linux's /proc and keeps nothing between
 * calls; processAge builds on clock because both count from the system's start.
 */
#include "host/Device.h"

#include <SDL_locale.h>
#include <SDL_platform.h>
#include <SDL_stdinc.h>

#include <unistd.h>

#include <algorithm>
#include <ctime>
#include <fstream>
#include <iterator>
#include <sstream>

namespace device {

std::string name() {
    return SDL_GetPlatform();
}

std::string locale() {
    SDL_Locale* preferred = SDL_GetPreferredLocales();
    // Stands when SDL names no preference; otherwise the first one counts, as "en_US", or "en"
    // without a country.
    std::string found = "zh";
    if (preferred && preferred->language) {
        found = preferred->language;
        if (preferred->country) found += std::string("_") + preferred->country;
    }
    SDL_free(preferred);
    return found;
}

std::array<int, 6> localTime() {
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    // tm counts months from 0 and years from 1900: a tm_mon of 11 comes out as 12.
    return {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec};
}

double clock() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + now.tv_nsec * 1e-9;
}

double processAge() {
    // The 22nd field, counted behind the name, which may hold anything: clock ticks from the system's start.
    std::ifstream file("/proc/self/stat");
    std::string fields((std::istreambuf_iterator<char>(file)), {});
    // Starts behind the last bracket; without one, npos + 1 wraps to 0 and the whole text stays.
    std::istringstream behindName(fields.substr(std::min(fields.rfind(')') + 1, fields.size())));
    std::string skipped;
    for (int field = 3; field < 22; ++field) behindName >> skipped;
    double ticks = 0;
    behindName >> ticks;
    return clock() - ticks / static_cast<double>(sysconf(_SC_CLK_TCK));
}

} // namespace device
