#pragma once

#include "game/start/Scene_loading.h"
#include "shell/GameDirector.h"

// Prepares the next module behind a loading screen, then enters it:
//     leaveFor("generalLoading", {"clubGame", clubID, match});
class Logic_generalLoading : public ScreenModule<Scene_loading> {
public:
    Logic_generalLoading(RtAgent& logic, const ModuleArgs& args); // the module's key, and what it gets
};
