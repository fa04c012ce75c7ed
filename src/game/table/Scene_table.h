#pragma once

#include <array>
#include <memory>
#include <string>

#include "game/table/Action_cue.h"
#include "game/table/Logic_gameAim.h"
#include "game/table/Logic_gameBall.h"
#include "game/table/Logic_gameInBag.h"
#include "game/table/Logic_gameTable.h"
#include "game/table/Logic_gameTurning.h"
#include "game/table/Widget_gearBar.h"
#include "game/table/Widget_powerBar.h"
#include "physics/Physics.h"
#include "shell/GameScene.h"

// The table on the screen, with the controls of a shot: what a table model draws into and listens to.
class Scene_table : public GameScene {
public:
    Scene_table();

    Own<Logic_gameAim> aimLogic;
    Own<Logic_gameTable> tableLogic;
    Own<Logic_gameTurning> turningLogic;
    Own<Logic_gameInBag> inBagLogic;
    Own<Widget_powerBar> powerBarWidget;
    Own<Widget_gearBar> gearBarWidget;
    Own<Action_cue> cueAction;

    Event<> evTurnShow; // the spin panel is about to open

    static constexpr size_t ballCount = pool::Physics::ballCount;
    using Balls = std::array<Own<Logic_gameBall>, ballCount>;
    Balls& getBalls() { return balls_; }
    bool testIsHaveLiveBall() const; // besides the cue ball
    // The speed in table pixels a second; `physics` turns the ball while it falls.
    void ballInBag(std::shared_ptr<const pool::Physics> physics, int ball, int pocket, double speed);
    void setIsCanSpin(bool on);
    void setSpinPointPos(Spin spin);
    void hidePool() { aimLogic->hide(); }
    void showPool() { aimLogic->show(); }
    // Of all shot controls.
    void setSystem(const std::string& name);
    void setVipShow(bool vip);

private:
    std::unique_ptr<BallLayer> ballLayer_;
    Balls balls_;
};
