#pragma once

#include <memory>
#include <vector>

#include "game/cabinet/CueLayer.h"
#include "game/cabinet/CueShow.h"
#include "game/cabinet/EquipBtn.h"
#include "game/cabinet/PartInfo.h"
#include "game/cabinet/Widget_cueProPertyDesc.h"
#include "game/cabinet/cueInfo.h"
#include "shell/InputLock.h"
#include "toolkit/gameui/SwitchGroup.h"

// A cue by its parts, over lines of light: the chosen slot close by, and all six to choose from. It can also
// show the whole cue with its name and figures.
class Layer_cueSystem : public CueLayer {
public:
    Layer_cueSystem(gameui::CCSRoot& place, Cue::Ptr cue);
    void remove() override;

    void enter(Done done = {});
    void leave(Done done = {});
    // Shows the part being fitted, which the cue has already.
    void wearEquip(int slot, Done done = {});

    // The whole cue; `turned` comes when the parts are about to leave, or to come back. The input is locked
    // on the way.
    void enterShow(Done turned = {}, Done done = {});
    void enterCombine(); // the same, to celebrate that it has advanced
    void leaveShow(Done turned = {}, Done done = {});
    bool getState() const { return symbols["btn_cueSystem"].visible(); } // it shows the whole cue

    Event<int> evChangeEquip; // a better part is wanted for that slot
    Event<> evLeaveShow;      // the player goes back to the parts

private:
    void listen();
    void makeButtons();
    void showLogos();
    void choose(int slot);
    void updateHints();

    Cue::Ptr cue_;
    int slot_ = 1;
    Own<CueShow> cueShow_;
    std::vector<Own<EquipBtn>> buttons_;
    std::unique_ptr<SwitchGroup> slots_;
    PartInfo part_;
    Own<CueHint> changeHint_;
    Own<Widget_generalStars> stars_;
    StatRows figures_;
    Own<GameAction> logo_, words_, burst_;
    bool celebrated_ = false; // the words are still there
    InputLock lock_;
};
