#pragma once

#include <functional>

#include "host/DisplayNode.h"
#include "host/RtAgent.h"

// Lines of light that run behind a cue, in the colour of its quality.
namespace wave {
void startWave(RtAgent& agent, DisplayNode& father, double width, double height, int quality);
// To another quality's colour within a second. Nothing, and no callback, for a quality without one.
void changeBgColor(RtAgent& agent, int quality, std::function<void()> done = {});
Color color(); // of now
} // namespace wave
