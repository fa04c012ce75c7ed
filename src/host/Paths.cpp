/*
 * Resources come from a path compiled in, player data from SDL or else `data-local`.
 */
#include "host/Paths.h"

#include <SDL.h>

std::filesystem::path shippedResources() {
    return RESOURCE_DIR;
}

std::filesystem::path playersData() {
    char* found = SDL_GetPrefPath(nullptr, "eight-ball");
    std::filesystem::path path = found ? found : "data-local";
    SDL_free(found);
    return path;
}
