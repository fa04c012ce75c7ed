#pragma once

#include "game/famous/Scene_famousReady.h"
#include "shell/GameDirector.h"

// The famous mode's ready screen without data, for who works on its layout.
class FamousReadyTest : public ScreenModule<Scene_famousReady> {
public:
    using ScreenModule::ScreenModule;
};
