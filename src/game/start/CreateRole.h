#pragma once

#include <string>
#include <vector>

#include "game/start/Scene_createRole.h"
#include "shell/GameDialog.h"
#include "shell/GameDirector.h"

// A new player chooses a voice and the first cue. With both on the server, the way into the game goes on.
class CreateRole : public ScreenModule<Scene_createRole> {
public:
    explicit CreateRole(RtAgent& logic);

private:
    void listen();
    void goToStep(int step);
    void showCue(int difference);
    void playSample(const std::string& talkPack);
    void confirm();

    const std::vector<std::string> cues_;
    int step_ = 1;
    size_t cue_ = 0;
    std::string talkPack_;
    std::string tried_; // the pack that was heard last
    size_t sample_ = 0; // the line of it that comes next
    bool confirming_ = false;
};

// What a part of a cue is, close by.
class Dialog_equipDesc : public GameDialog {
public:
    explicit Dialog_equipDesc(const Equip& part);
};
