#pragma once

#include <functional>

#include "game/famous/FamousLevel.h"
#include "game/famous/famousResults.h"

// A normal level: a rack to clear, in any order. Chains of pots bring more; a miss costs a life, a potted cue
// ball two.
class Logic_famousGameNormal : public FamousLevel {
public:
    // The level's id, and what the server has dealt for it.
    Logic_famousGameNormal(RtAgent& logic, const ModuleArgs& args);

    const FamousScore& score() const { return score_; }

private:
    void listen();
    void strike(const pool::Shot& shot);
    void potted(int ball, int pocket);
    void rest(bool isCleared);
    void timeOut();
    void goOn(); // the next turn, if a life is left for it
    void showScore();

    void offerLife();
    void buyLife();
    void offerRestart();
    void restart();
    void unlessRestarted(std::function<void()> next); // at once, or when the restart is refused

    void stay() override;
    void judged(const Record& verdict) override;
    void showResult() override;

    FamousScore score_;
    FamousScore::Combos combos_; // as the server has found them
    bool isRestarting_ = false;
    std::function<void()> due_; // waits for the restart's refusal, or for the answer to a question
    Own<Logic_praise> praise_;
    Own<Widget_famousResult> panel_;
};
