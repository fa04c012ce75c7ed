#pragma once

#include <string>

#include "shell/GameNet.h"

// Tells the server which lessons the player has been through: `the<Net_guide>()`. It marks nothing in the
// profile: the caller does, with `setFinishGuides`, once the server has accepted the step.
class Net_guide : public GameNet {
public:
    // Callbacks get the error first and then the reply's `data`.

    // A step that pays: the data holds the new totals, for `updateUserInfo`.
    void finishGuide(const std::string& guideID, Callback callback = {});
    void finishGameGuide(const std::string& guideID, Callback callback = {});
    // The measured shots of the first lessons: {winLevel, averageTime, averageTimes, averageAngle,
    // averageVigor}. They give the player a first title.
    void guideTitleRole(Record args, Callback callback = {});

    // What the lobby should explain next; empty when nothing is due.
    std::string checkIsSystemGuide() const;
};
