#pragma once

#include <string>

#include "shell/GameAction.h"

// Light around a button that the player should try. It goes on until its owner removes it.
class CueHint : public GameAction {
public:
    CueHint(const std::string& layoutKey, const std::string& clip, UIBase& father)
        : GameAction(layoutKey, father), clip_(clip) {
        hide();
    }
    void showTips() {
        show();
        timeline().repeatAction(clip_);
    }

private:
    const std::string clip_;
};

// A better part for the slot of this button, and for the chosen one.
struct Action_guideCuePart : CueHint {
    explicit Action_guideCuePart(UIBase& father) : CueHint("act_cue_partFX", "act_cue_btnFX_2", father) {}
};
struct Action_guideCueEquip : CueHint {
    explicit Action_guideCueEquip(UIBase& father) : CueHint("act_cue_equipFX", "act_cue_btnFX_3", father) {}
};
// The cue can advance now; there is something to do in its view of parts; it can level up.
struct Action_guideCueMix : CueHint {
    explicit Action_guideCueMix(UIBase& father)
        : CueHint("act_cue_advanceFX_mix", "act_cue_btnFX_4", father) {}
};
struct Action_guideCueAdvance : CueHint {
    explicit Action_guideCueAdvance(UIBase& father)
        : CueHint("act_cue_advanceFX", "act_cue_advanceFX", father) {}
};
struct Action_guideCueLvUp : CueHint {
    explicit Action_guideCueLvUp(UIBase& father) : CueHint("act_cue_lvUpFX", "act_cue_lvUpFX", father) {}
};
