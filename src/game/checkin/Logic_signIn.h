#pragma once

#include "game/checkin/Scene_signIn.h"
#include "shell/GameDirector.h"

// The module of the daily sign-in: the coach greets, today's card opens, its game is played for stars, and
// these are rewarded. Then it goes back to the lobby, which hands over what the server has said of the week.
class Logic_signIn : public ScreenModule<Scene_signIn> {
public:
    Logic_signIn(RtAgent& logic, const ModuleArgs& args);

private:
    void greet();
    void finish(int stars);
    void reward(const Record& rows);
    void sayGoodbye();
    void goBack();

    CheckIn week_;
};
