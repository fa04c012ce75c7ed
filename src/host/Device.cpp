#include "host/Device.h"

#include <SDL_locale.h>
#include <SDL_platform.h>
#include <SDL_stdinc.h>

#include <chrono>
#include <ctime>

namespace device {

std::string name() {
    return SDL_GetPlatform();
}

std::string locale() {
    SDL_Locale* preferred = SDL_GetPreferredLocales();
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
    return {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec};
}

double wallTime() {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

} // namespace device
