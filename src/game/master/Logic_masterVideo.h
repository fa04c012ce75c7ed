#pragma once

#include "game/master/Logic_masterGeneral.h"

// A level that the coach plays, over the player's own one, which waits under it. The arguments: its id, and
// whether it has just been paid for. Then it passes the level; else the player goes back and tries for
// themselves.
class Logic_masterVideo : public Logic_masterGeneral {
public:
    Logic_masterVideo(RtAgent& logic, const ModuleArgs& args);

private:
    void shoot() override;
    void end(bool isPassed) override;
    void refused() override;
    void confirmExit() override {} // the menu is hidden
    void openOwnCard() override {} // it would cover the demonstration
    void goBack();
    void leave(bool isOn); // from the result

    const bool isFirst_;
    bool isGoing_ = false;
};
