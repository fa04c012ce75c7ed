#pragma once

#include <vector>

#include "shell/GameDirector.h"

// Every module of the game by its key.
std::vector<ModuleEntry> moudleList();
