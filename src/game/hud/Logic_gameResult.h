#pragma once

#include <functional>
#include <string>
#include <vector>

#include "host/Own.h"
#include "shell/GameAction.h"
#include "shell/GameWidget.h"
#include "toolkit/gameui/Symbols.h"

// Which level was played, and what it has given.
class Action_resultTarget : public GameAction {
public:
    Action_resultTarget(UIBase& father, const std::string& levelName, int ball);

    using CellMaker = std::function<Own<GameWidget>(UIBase& father, int index)>; // from 1
    void showRewards(int count, const CellMaker& make);

private:
    std::vector<Own<GameWidget>> cells_;
};

// The end of a match: a ball that was won or lost, the total, three buttons, and the mode's own panel.
class Logic_gameResult : public Removable {
public:
    Logic_gameResult(RtAgent& owner, const gameui::Symbols& symbols)
        : agent_(owner, "result"), symbols_(symbols) {}
    void remove() override { agent_.remove(); }

    void startBallResult(const std::string& result, int ball);
    UIBase& host() const { return symbols_["cont_resultBg_unit_result"]; } // of the mode's panel
    void setIcons(const std::string& right);                               // "replay" or "continue"
    void countUp(double total, double seconds);
    void hideTotal() { symbols_["fnt_resultBg_num"].hide(); }
    Own<Action_resultTarget> targetAction;
    void addTarget(const std::string& levelName, int ball);

private:
    RtAgent agent_;
    gameui::Symbols symbols_;
    std::vector<Own<GameAction>> ball_;
};
