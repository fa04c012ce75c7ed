#pragma once

#include "game/cabinet/Layer_cueList.h"
#include "game/cabinet/Layer_cuePropertyPanel.h"
#include "shell/GameDirector.h"
#include "shell/GameScene.h"

// The cues over a match, to take another one. The match goes on beneath, and hears no touch.
class Scene_changeCue : public GameScene {
public:
    using Done = std::function<void()>;
    Scene_changeCue();

    void leaveList(Done done);
    Event<> evClose;

private:
    void enterList();
    void useCue();

    Own<Layer_cueList> list_;
    Own<Layer_cuePropertyPanel> panel_;
    Cue::Ptr cue_; // the chosen one
};

// Its module, which doesn't end the match's. The argument is the name of the mode, for the statistics.
class Logic_changeCue : public ScreenModule<Scene_changeCue> {
public:
    Logic_changeCue(RtAgent& logic, const ModuleArgs& args);
};
