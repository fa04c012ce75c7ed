#pragma once

#include "game/card/Logic_generalTitle.h"
#include "game/friends/Widget_chatFriendBtn.h"
#include "game/ready/Widget_readyStart.h"
#include "shell/GameDirector.h"
#include "shell/GameScene.h"

// What the peak challenge is about, and its start button.
class Scene_peakReadyTest : public GameScene {
public:
    Scene_peakReadyTest();
    void remove() override;

    Own<Logic_generalTitle> titleLogic;
    Own<Widget_readyStart> startWidget;
    Own<Widget_chatFriendBtn> chatWidget;
    Event<> evBackToMain;
};

// The way into the peak challenge, which always begins at its first level.
class Logic_peakReadyTest : public Module {
public:
    explicit Logic_peakReadyTest(RtAgent& logic);
    void remove() override;

private:
    Own<Scene_peakReadyTest> scene_;
};
