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

private:
    void release(int force) {
        if (force <= limitForce_) {
            evLimitForce(force);
            return dropShot();
        }
        hitState();
        strike(shot());
    }
};
