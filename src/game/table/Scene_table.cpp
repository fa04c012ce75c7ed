#include "game/table/Scene_table.h"

#include "host/App.h"
#include "host/Display.h"
#include "session/Cache.h"
#include "shell/formula.h"

Scene_table::Scene_table() : GameScene("scene_game") {
    const bool right = the<Cache>().getData("option")["powerBarPos"].integer(1) == 2;
    UIBase &leftEdge = symbols["cont_menuGame_l"], &rightEdge = symbols["cont_menuGame_r"];
    // In the middle between table and edge; on a narrow screen over the rails, where they hide no ball.
    const double inset = std::clamp((the<Display>().content().w - 960) / 4, 24., 44.);
    leftEdge.setPosition(inset, {});
    rightEdge.setPosition(-inset, {});
    aimLogic = own<Logic_gameAim>(rtAgent, symbols);
    tableLogic = own<Logic_gameTable>(rtAgent, symbols);
    turningLogic = own<Logic_gameTurning>(rtAgent, symbols);
    inBagLogic = own<Logic_gameInBag>(rtAgent);
    powerBarWidget =
        own<Widget_powerBar>(rtAgent, right ? rightEdge : leftEdge, right ? Side::right : Side::left);
    gearBarWidget = own<Widget_gearBar>(rtAgent, right ? leftEdge : rightEdge,
                                        right ? Side::left : Side::right, *aimLogic);
    cueAction = own<Action_cue>(symbols["nod_ani_player_cue"]);
    ballLayer_ = std::make_unique<BallLayer>(symbols["cont_contentGame_ball"]);
    // The cue ball last: it lies above the others.
    for (size_t i = 1; i <= ballCount; ++i) {
        const size_t ball = i % ballCount;
        balls_[ball] = own<Logic_gameBall>(rtAgent, *ballLayer_, int(ball));
        balls_[ball]->hide();
    }
    listeners_ += selectors.listen("btn_titleBg_tunning_evTapped", [this] {
        evTurnShow();
        turningLogic->show(InputLock(rtAgent));
    });
}

bool Scene_table::testIsHaveLiveBall() const {
    return std::any_of(balls_.begin() + 1, balls_.end(), [](auto& ball) { return ball->getIsLive(); });
}

void Scene_table::ballInBag(std::shared_ptr<const pool::Physics> physics, int ball, int pocket,
                            double speed) {
    inBagLogic->inBagAnimation(*ballLayer_, *balls_[size_t(ball)], pocket, speed,
                               [physics, ball] { return physics->getRotate(ball); });
}

void Scene_table::setIsCanSpin(bool on) {
    symbols.button("btn_titleBg_tunning").setEnabled(on);
}

void Scene_table::setSpinPointPos(Spin spin) {
    constexpr double radius = 25, x = 49, y = -54;
    symbols["spi_titleBg_tunning_redpoint"].setPosition(double(spin.x) / ONE * radius + x,
                                                        double(spin.y) / ONE * radius + y);
}

void Scene_table::setSystem(const std::string& name) {
    turningLogic->setSystem(name);
    powerBarWidget->setSystem(name);
    gearBarWidget->setSystem(name);
}

void Scene_table::setVipShow(bool vip) {
    powerBarWidget->setVipShow(vip);
    gearBarWidget->setVipShow(vip);
}
