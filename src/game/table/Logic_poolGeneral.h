#pragma once

#include "game/table/Logic_pool.h"

// A table on which the player shoots and no server referees: the mode decides what a shot was worth, and
// gives the controls back after it.
class Logic_poolGeneral : public Logic_pool {
public:
    Logic_poolGeneral(Scene_table& scene, TableMap map) : Logic_pool(scene, std::move(map)) {
        listenToControls({.release = [this](int force) { release(force); }});
    }
    void startGame() { canHitState(); }
    // He keeps it, whatever the player takes meanwhile.
    void setCoachsCue(const std::string& cueID) {
        isPlayers_ = false;
        setCue(cueID);
    }

private:
    bool isPlayers() const override { return isPlayers_; }
    void release(int force) {
        if (force <= limitForce_) {
            evLimitForce(force);
            return dropShot();
        }
        hitState();
        strike(shot());
    }

    bool isPlayers_ = true;
};
