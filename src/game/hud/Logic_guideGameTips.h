#pragma once

#include <string>

#include "host/Own.h"
#include "shell/GameAction.h"

// Four hints, ten seconds apart, that point at the controls above the table.
class Logic_guideGameTips : public Removable {
public:
    Logic_guideGameTips(RtAgent& owner, const gameui::Symbols& symbols);
    void remove() override { agent_.remove(); }

    void guideStart(int kind);                    // 1 to 3; each is shown twice to a player
    void cancelWaitTimer() { leaving_.cancel(); } // the present hint stays

private:
    void show(int hint);
    UIBase* picture(int hint) const;

    RtAgent agent_;
    gameui::Symbols symbols_;
    Own<GameAction> title_, menu_;
    Timer leaving_;
    int kind_ = 0, curIndex_ = 0;
};
