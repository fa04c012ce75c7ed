#pragma once

#include <functional>
#include <string>

#include "game/famous/Dialog_famousReadyTips.h"
#include "game/match/TableGame.h"
#include "game/table/Logic_poolGeneral.h"

// What one player alone at the table has in the fame challenge: lives, the rules with a knowledge card, and
// the table.
class FamousGame : public TableGame {
public:
    void remove() override;

protected:
    FamousGame(RtAgent& logic, const std::string& tableID, int lives);

    virtual void leave() = 0;
    void confirmExit() override;

    // Something for a price that rises with the times it was bought. The question stays until it is closed.
    void offer(const std::string& dialogID, int times, std::function<void(bool yes)> answered);
    void showLives(int lives); // what is lost since the last call falls off the row
    // The player's way back to a potted cue ball: it rolls to the head spot, and can be placed anywhere.
    void takeInHand(std::function<void()> done);

    Own<Dialog_famousReadyTips> rules_;
    Own<Logic_poolGeneral> table_; // of the mode, which lays out the balls
};
