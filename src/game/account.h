#pragma once

#include "host/App.h"

// Adds the signed-in player to an App that has its session: the profile, the owned cues and parts, the
// progress in every mode, and all else that asks the server.
void addAccount(App& app);
