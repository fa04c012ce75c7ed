#pragma once

#include <string>

#include "game/start/Config_loading.h"
#include "game/start/loadingLogic.h"
#include "shell/GameScene.h"

// The screen between two others: a bar that fills, and tips that take turns.
class Scene_loading : public GameScene {
public:
    Scene_loading();

    void setInfo(const std::string& text, double bar, double glowWidth);
    // Shows how much of so many entries is there.
    loadingLogic::Tick progress(size_t total);

private:
    void startTips();
};
