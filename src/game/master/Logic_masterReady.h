#pragma once

#include "game/master/Scene_masterReady.h"
#include "shell/GameDirector.h"

// Where the player chooses a level of the master road.
class Logic_masterReady : public ScreenModule<Scene_masterReady> {
public:
    explicit Logic_masterReady(RtAgent& logic);

private:
    void listen();
    void showCity(int city, int level);
    void showCurrentCity();
    void choose(int level);
    void select(int level);
    void showRing();
    void start();
};
