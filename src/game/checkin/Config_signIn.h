#pragma once

#include <string>
#include <vector>

#include "game/profile/Templates.h"
#include "game/reward/Drop.h"

// A small game of the daily sign-in.
struct MiniGame {
    static constexpr const char* path = "data.templateData.miniGame.miniGame_";
    explicit MiniGame(const Record& record);

    std::string id, name, desc;
    TextureRecord icon, showImage;
    std::vector<std::string> levelId;
};

// Four hands, of which two hold a cue as one should.
struct HandLevel {
    static constexpr const char* path = "data.templateData.handLevel.handLevel_";
    explicit HandLevel(const Record& record);

    TextureRecord hand;
    std::vector<bool> isCorrect;
    std::vector<double> stars; // of n right ones: a n n + b n + c
};

// The week of sign-ins as the server tells it.
struct CheckIn {
    explicit CheckIn(const Record& served);

    struct Reward {
        const Drop* info;
        bool isReward; // received
    };
    struct Day {
        std::vector<Reward> rewards;
        const MiniGame* game;
    };
    std::vector<Day> days;
    int today = 1;
};

namespace Config_signIn {
enum class Words { greeting, farewell };
std::string getRandomSoundID(Words kind); // of a guide
const HandLevel& getRandomLevelData(const MiniGame& game);
} // namespace Config_signIn
