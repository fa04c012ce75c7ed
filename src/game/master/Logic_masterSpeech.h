#pragma once

#include <string>

#include "game/master/Logic_masterGeneral.h"

// Vantel, who watches the player's levels: he greets, says one thing about each shot, and offers help to whom
// fails again and again.
class Logic_masterSpeech {
public:
    explicit Logic_masterSpeech(Scene_game& scene) : scene_(scene) {}

    void open(const std::string& levelID, bool isOpening); // the player comes from the map of the levels
    void judge(const Logic_masterGeneral::Verdict& shot, bool isKBall);
    void resetTimes();

private:
    void say(const std::string& pack);

    Scene_game& scene_;
};
