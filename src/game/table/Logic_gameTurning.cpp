#include "game/table/Logic_gameTurning.h"

#include <array>
#include <cmath>
#include <numbers>
#include <utility>

#include "game/table/game_numerica.h"
#include "host/App.h"
#include "host/Display.h"
#include "physics/Table.h"
#include "session/analysismanager.h"
#include "toolkit/effects/transition.h"

using game_numerica::cueballR;

namespace {
constexpr double flightTime = 0.32;
constexpr double margin = 40; // a touch further out closes the panel
// What the lesson asks for, by its area.
constexpr std::array hints = {"", "这一关打高杆，点正上方", "这一关打低杆，点正下方",
                              "这一关不用杆法，点旁边返回"};
} // namespace

Logic_gameTurning::Logic_gameTurning(RtAgent& owner, const gameui::Symbols& symbols)
    : agent_(owner, "spin"), symbols_(symbols), action_(own<GameAction>("layer_tunning", symbols)) {
    const Size view = the<Display>().content();
    outside_ = {view.w, -view.h};
    home_ = symbols["area_tunning_pos"].getPosition();
    symbols["area_tunning_pos"].setPosition(outside_.x, outside_.y);
    UIBase& area = symbols["slide_tunning_spin"];
    ui::TouchNodePtr touch = ui::getOrRegisterNode(agent_, *area.getNode());
    touch->withShape(ui::Rect(area.getLocalRect()));
    press_ = ui::FreePress(*touch, {.down = [this](auto& finger) { down(local(finger)); },
                                    .move =
                                        [this](auto& finger) {
                                            if (!isCanTurning_ || isOutside_) return;
                                            spin_ = spinAt(local(finger));
                                            if (told_ == spin_) return;
                                            told_ = spin_;
                                            evTouching(spin_);
                                        },
                                    .up =
                                        [this](auto& finger) {
                                            if (!finger.cancelled()) return up(local(finger));
                                            if (isCanTurning_ && !isOutside_ && !accepts(local(finger)))
                                                evTouchUp(spin_ = {});
                                        }});
}

Point Logic_gameTurning::local(const ui::TouchEvent& finger) const {
    return symbols_["spi_tunning_ball"].getNode()->screenToLocal({finger.x, finger.y});
}

Spin Logic_gameTurning::spinAt(Point at) {
    const double length = std::max(cueballR, std::hypot(at.x, at.y));
    return {int(std::ceil(at.x / length * ONE)), int(std::ceil(at.y / length * ONE))};
}

bool Logic_gameTurning::accepts(Point at) const {
    if (validArea_ == 0) return true;
    const bool straight = std::abs(at.x) < 10;
    return straight && ((validArea_ == 1 && at.y < 0) || (validArea_ == 2 && at.y > 0));
}

void Logic_gameTurning::down(Point at) {
    if (!isOpen_ || lock_) return press_.cancel(); // it comes or goes
    isOutside_ = std::hypot(at.x, at.y) >= cueballR + margin;
    if (!isCanTurning_ || isOutside_) return;
    spin_ = spinAt(at);
    evTouchDown(spin_);
}

void Logic_gameTurning::up(Point at) {
    if (!isCanTurning_ || isOutside_) return hide(InputLock(agent_));
    if (accepts(at)) {
        spin_ = spinAt(at);
        validArea_ = 0;
        hide(InputLock(agent_));
    } else {
        spin_ = {};
        action_->play("tunning_refuse");
    }
    evTouchUp(spin_);
}

void Logic_gameTurning::updateView(Spin spin) {
    spin_ = spin;
    const Point ball = symbols_["spi_tunning_ball"].getPosition();
    symbols_["spi_tunning_spin"].setPosition(ball.x + double(spin.x) / ONE * cueballR,
                                             ball.y + double(spin.y) / ONE * cueballR);
}

void Logic_gameTurning::setIsCanTurning(bool on) {
    isCanTurning_ = on;
    if (!on) press_.cancel();
}

void Logic_gameTurning::show(InputLock untilOpen) {
    if (validArea_ == 1 || validArea_ == 2) {
        symbols_["nod_tunning_2"].setRotation(validArea_ == 2 ? std::numbers::pi : 0);
        symbols_["nod_tunning_2"].show();
    }
    if (validArea_ == 3) symbols_["nod_tunning_1"].show();
    symbols_.label("txt_tunning_hint").setText(hints.at(size_t(validArea_)));
    symbols_["area_tunning"].show();
    isOpen_ = true;
    lock_ = std::move(untilOpen);
    action_->play("tunning_open_1");
    fly(home_, [this] { action_->play("tunning_open_2", [this] { lock_.release(); }); });
    analysismanager::log("custom_usedChangeCue", system_);
}

// Each of the opponent's spins asks for it: a closed panel needs neither a clip nor a lock.
void Logic_gameTurning::hide(InputLock untilClosed) {
    if (!std::exchange(isOpen_, false)) return;
    lock_ = std::move(untilClosed);
    flight_.cancel();
    action_->play("tunning_close_1", [this] {
        fly(outside_, [this] {
            for (const char* name : {"area_tunning", "nod_tunning_2", "nod_tunning_1"}) symbols_[name].hide();
            lock_.release();
        });
        action_->play("tunning_close_2");
    });
}

void Logic_gameTurning::fly(Point to, std::function<void()> done) {
    UIBase& panel = symbols_["area_tunning_pos"];
    flight_.cancel();
    flight_ = transition::change(
        agent_, flightTime, panel.getPosition(), to, [&panel](Point at) { panel.setPosition(at.x, at.y); },
        std::move(done));
}
