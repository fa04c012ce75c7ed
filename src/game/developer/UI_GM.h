#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/developer/ButtonStage.h"
#include "game/developer/Net_famous.h"
#include "game/developer/TestNet.h"

// The panel of commands for whom the server has made a game master: 52 buttons over everything else, each of
// which sends a command. What comes back is printed, and changes nothing in the client.
class UI_GM {
public:
    UI_GM();
    void tryshow(); // shows it, or takes it away

private:
    struct Entry {
        std::string colour, text;
        std::function<void()> callback; // a heading has none
    };
    std::vector<Entry> entries();

    TestNet netTest;
    Net_famous netFamous;
    const std::vector<Entry> entries_ = entries();
    Own<ButtonStage> existList;
    Listeners listeners_;
};
