#pragma once

#include "host/App.h"

// Adds all parts of the toolkit to an App that has its host.
void addToolkit(App& app, bool mute = false);
