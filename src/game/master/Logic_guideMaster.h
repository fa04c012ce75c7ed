#pragma once

#include <functional>
#include <string>

#include "game/master/Dialog_masterRing.h"
#include "shell/Action_guideGeneral.h"
#include "shell/InputLock.h"
#include "toolkit/core/async.h"

// What the coach says on the master road's ready screen: with the ring of a city, at its end, and at the
// beginning of the next one. Each is said once.
class Logic_guideMaster : public Removable {
public:
    Logic_guideMaster(RtAgent& owner, const gameui::Symbols& screen);
    void remove() override { rtAgent_.remove(); }

    // Says what is due. `toCurrentCity` shows the furthest city that is open.
    void checkFinalAndGetRing(std::function<void()> toCurrentCity);
    void receiveRing(int city, Callback done = {});
    void hide() { coach_->guideHide(); }

    Event<> evRing; // the ring of the shown city has come

private:
    void say(const std::string& guideID, std::function<void()> said = {});

    RtAgent rtAgent_;
    Own<Action_guideGeneral> coach_;
    Own<Dialog_masterRing> dialog_;
    InputLock lock_; // while the coach leads on
};
