#pragma once

#include "game/start/Scene_loading.h"
#include "shell/GameDirector.h"

// Prepares the next module behind a loading screen, then enters it:
//     leaveFor("generalLoading", {"clubGame", clubID, match});
class Logic_generalLoading : public Module {
public:
    Logic_generalLoading(RtAgent& logic, const ModuleArgs& args); // the module's key, and what it gets
    void remove() override;

private:
    Own<Scene_loading> scene_;
};
