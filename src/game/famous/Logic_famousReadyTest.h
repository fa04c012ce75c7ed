#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/famous/Dialog_famousReward.h"
#include "game/famous/Net_famousTest.h"
#include "game/famous/Scene_famousReady.h"
#include "shell/Dialog_frameIcon.h"
#include "shell/GameDirector.h"
#include "shell/InputLock.h"

// The way into the levels of the famous mode. What the last one has scored runs into the treasure box, which
// can be opened when its four levels are done.
class Logic_famousReadyTest : public Module {
public:
    explicit Logic_famousReadyTest(RtAgent& logic);
    void remove() override;

private:
    void listen();
    void fetch();

    void initInfo();
    void refresh();
    void showCounts(); // of lives and resets
    void showLevels();
    void showBox();
    void showBar();
    void changeCity(int city);

    void settle();
    void stop();
    void countExp(double score);
    void changeBoxLevel();
    void showNewLevel();
    void flyLights();
    void flyLight(size_t index);
    void crownBox();

    void tapLevel(const std::string& tips);
    void enterLevel();
    void offerLives(const std::string& tips);
    void buyLife();
    void openBox();
    void showRewards(const std::vector<Reward>& rewards, const std::string& cityBefore);
    void afterReward(const std::string& cityBefore);
    void askReset();
    void ask(const Record& question, std::function<void()> confirmed);
    void closeDialog();

    Own<Scene_famousReady> scene_;
    Own<Dialog_frameIcon> dialog_;
    Own<Dialog_famousReward> reward_;
    // What runs by itself: a score into the box, or the lights. Letting go stops it where it stands.
    std::optional<RtAgent> running_;
    bool isFlying_ = false;
    InputLock opening_;
};
