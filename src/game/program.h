#pragma once

#include <functional>

#include "session/BuildConfig.h"

// How a build differs from the one for players.
struct Build {
    std::function<void(BuildConfig&)> configure = [](BuildConfig&) {}; // beyond what the resources say
    std::function<void()> begin = [] {};                               // before the first frame
    std::function<void()> enterGame = [] {}; // the player is signed in; nothing stands on the screen yet
};

// The game from its first frame to its last; the answer is that of the process.
int runProgram(const Build& build = {});
