#pragma once

#include "game/ladder/Dialog_ladderReward.h"
#include "game/ladder/Scene_ladderReady.h"
#include "shell/GameDirector.h"

// The way into a ladder match: settles the last week, then seeks an opponent.
class Logic_ladderReady : public ScreenModule<Scene_ladderReady> {
public:
    explicit Logic_ladderReady(RtAgent& logic);

private:
    enum class State { entering, ready, matching, matched };

    void listen();
    void getRecord();
    void updateLaderRank(std::function<void()> done);
    void initInfo();
    void ladderMonthReward();
    void startMatchEnemy();
    void cancelMatchEnemy();
    void matched(const Record& matchData);

    State state_ = State::entering;
    Own<Dialog_ladderReward> settlement_;
};
