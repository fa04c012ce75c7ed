#pragma once

#include <functional>
#include <string>

#include "game/match/messages.h"
#include "host/Own.h"
#include "shell/GameAction.h"

// Four hints, ten seconds apart, that point at the controls above the table. One makes room for the referee's
// line, which has the same place, and comes back.
class Logic_guideGameTips : public Removable {
public:
    Logic_guideGameTips(RtAgent& owner, const gameui::Symbols& symbols, Widget_msgTips& referee);
    void remove() override;

    void guideStart(int kind);                    // 1 to 3; each is shown twice to a player
    void cancelWaitTimer() { leaving_.cancel(); } // the present hint stays

private:
    void show(int hint);
    void showIn(double seconds, int hint);
    void leave();
    void makeRoom();
    void move(const char* motion, std::function<void()> done); // of the bar with the present hint
    UIBase* picture(int hint) const;

    RtAgent agent_;
    gameui::Symbols symbols_;
    Widget_msgTips& referee_;
    Listener speaking_;
    Own<GameAction> title_, menu_;
    Timer leaving_, next_;
    int kind_ = 0, curIndex_ = 0;
    bool isShown_ = false;
};
