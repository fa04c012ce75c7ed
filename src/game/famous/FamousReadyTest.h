#pragma once

#include "game/famous/Scene_famousReady.h"
#include "shell/GameDirector.h"

// The famous mode's ready screen without data, for who works on its layout.
class FamousReadyTest : public Module {
public:
    explicit FamousReadyTest(RtAgent& logic) : Module(logic), scene_(own<Scene_famousReady>()) {}
    void remove() override {
        scene_.reset();
        Module::remove();
    }

private:
    Own<Scene_famousReady> scene_;
};
