#pragma once

#include "game/ready/Scene_ready.h"
#include "game/ready/Widget_readyStart.h"
#include "shell/GameDirector.h"

// What the peak challenge is about, and its start button.
class Scene_peakReadyTest : public Scene_ready {
public:
    Scene_peakReadyTest();

    Own<Widget_readyStart> startWidget;
};

// The way into the peak challenge, which always begins at its first level.
class Logic_peakReadyTest : public ScreenModule<Scene_peakReadyTest> {
public:
    explicit Logic_peakReadyTest(RtAgent& logic);
};
