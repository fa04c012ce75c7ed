#pragma once

#include "game/famous/FamousLevel.h"
#include "game/famous/Widget_famousResultSpecialLose.h"
#include "game/famous/famousResults.h"

// A special level: one trick shot, which gives lives. Who misses it can answer questions for some.
class Logic_famousGameSpecial : public FamousLevel {
public:
    // The level's id, and what the server has dealt for it; nothing when the device still has that.
    Logic_famousGameSpecial(RtAgent& logic, const ModuleArgs& args);

private:
    void judged(const Record& verdict) override;
    void showResult() override;
    void showLives();
    void answer(const std::string& questionID, int choice);
    void endAnswers(int won);

    Widget_famousResultSpecialWin::Lives lives_;
    Own<Widget_famousResultSpecialWin> winPanel_;
    Own<Widget_famousResultSpecialLose> losePanel_;
};
