#pragma once

#include "game/cue/Equip.h"
#include "shell/GameDialog.h"

// A better part for a slot, with what can be done about it. Each event comes when the dialog has gone.
class Dialog_equipShow : public GameDialog {
public:
    enum class State { needEquip, equipDisabled, hadEquip }; // none; too good for this cue yet; it fits
    Dialog_equipShow(const Equip& part, int count, State state);

    Event<> evEquip, evToMarket, evToFamous, evToLadder, evClose;

private:
    void leaveBy(const char* button, const Event<>* event);
};
