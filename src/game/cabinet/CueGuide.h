#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/cabinet/Layer_cuePropertyPanel.h"
#include "shell/InputLock.h"
#include "toolkit/core/async.h"

// The two lessons of the cue cabinet, which the landlady gives: levelling a cue, then fitting a part.
class CueGuide {
public:
    // The panel by which she stands, of now.
    using Panel = std::function<Layer_cuePropertyPanel&()>;
    CueGuide(RtAgent& agent, Panel panel) : agent_(agent), panel_(std::move(panel)) {}

    void listEntered();
    void holdEnded(Cue::Ptr cue, int levels); // levels gained
    void partsEntered();
    void partFitted();
    bool isEquipRunning() const { return equip_; }

private:
    async::Task say(const char* guideID);
    void sayAndGo(const char* guideID);
    async::Task showPages(const char* guideID);
    async::Task finish(const char* guideID);
    void run(std::vector<async::Task> steps, Callback done = {});

    RtAgent& agent_;
    Panel panel_;
    bool levelUp_ = false, equip_ = false;
    InputLock lock_; // while she speaks, but not over her pages
};
