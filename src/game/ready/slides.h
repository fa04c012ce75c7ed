#pragma once

#include <functional>

#include "host/Pictures.h"
#include "shell/GameAction.h"
#include "shell/InputLock.h"

// How the panels of a ready screen make room for the search of an opponent, and come back. They move the
// screen's own controls.

class Action_generalCitySelect : public GameAction {
public:
    explicit Action_generalCitySelect(const gameui::Symbols& screen);
    void up(std::function<void()> done = {});
    void down(std::function<void()> done = {});
};

// Input rests meanwhile: the second of two quick taps would meet what comes in.
class Action_generalMatch : public GameAction {
public:
    explicit Action_generalMatch(const gameui::Symbols& screen);
    void up(std::function<void()> done = {});
    void down(std::function<void()> done = {}); // with the chips as they lay
    void chipsStart();                          // the pile between the players begins to dance

private:
    void slide(const char* clip, std::function<void()> done);

    InputLock sliding_;
    std::shared_ptr<::Sprite> chips_;
};
