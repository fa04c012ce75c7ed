#pragma once

#include <string>

#include "shell/GameNet.h"

// Tells the server which lessons the player has been through, and the profile once it has agreed:
// `the<Net_guide>()`.
class Net_guide : public GameNet {
public:
    // Callbacks get the error first and then the reply's `data`.

    void finishGuide(const std::string& guideID, Answer callback = {}); // one that pays
    void finishGameGuide(const std::string& guideID, Answer callback = {});
    // The measured shots of the first lessons: {winLevel, averageTime, averageTimes, averageAngle,
    // averageVigor}. They give the player a first title.
    void guideTitleRole(Record args, Answer callback = {});

    // What the lobby should explain next; empty when nothing is due.
    std::string checkIsSystemGuide() const;
};
