#include "game/club/Action_winOrLose.h"

Action_winOrLose::Action_winOrLose(UIBase& father, const std::string& result, std::function<void()> done)
    : GameAction(result == "win" ? "act_resultClubWin" : "act_resultClubLose", father) {
    if (result != "win")
        play("ani_resultClubLose_appear", std::move(done));
    else
        play("ani_resultClubWin_appear", rtAgent.guard([this, done = std::move(done)] {
            if (done) done();
            timeline().repeatAction("ani_resultClubWin_wait");
        }));
}
