#pragma once

#include <memory>
#include <vector>

#include "game/cabinet/cueHints.h"
#include "game/cue/Equip.h"
#include "shell/GameWidget.h"

// The button of one slot of a cue. Its owner joins the six to a group of switches.
class EquipBtn : public GameWidget {
public:
    EquipBtn(RtAgent& owner, UIBase& father, int slot, const Equip& part);

    gameui::Toggle& toggle() { return symbols.toggle("ckb_equipBtn"); }
    void updateEquip(const Equip& part);
    void showNewEquipAction(bool shown); // that a better part lies ready

private:
    std::vector<std::shared_ptr<Picture>> pictures_;
    const int slot_;
    Own<CueHint> hint_;
};
