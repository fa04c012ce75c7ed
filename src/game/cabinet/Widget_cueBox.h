#pragma once

#include <memory>

#include "game/cabinet/cueInfo.h"
#include "game/cue/Cue.h"
#include "shell/GameAction.h"
#include "shell/GameWidget.h"
#include "toolkit/display/WheelProgress.h"
#include "toolkit/effects/ParticleEmitter.h"

// A cue in its place of the cabinet.
class Widget_cueBox : public GameWidget {
public:
    Widget_cueBox(RtAgent& owner, UIBase& father, Cue::Ptr cue);

    void updateCue(Cue::Ptr cue = {}); // without one, its own anew
    void setLv(int lv);                // a new one is celebrated
    void setExp(double part);          // of what the next level needs
    void setState(Cue::OwnState state);

    // While it is being levelled.
    void startGain();
    void stopGain();

private:
    Cue::Ptr cue_;
    int lv_ = 0;
    std::shared_ptr<Picture> image_, state_;
    Own<Widget_generalStars> stars_;
    std::shared_ptr<WheelProgress> exp_;
    std::shared_ptr<ParticleEmitter> expPtc_, getChipPtc_;
    Own<GameAction> glow_, levelUp_; // made when they are first needed
};
