#pragma once

#include "game/famous/Config_famous.h"
#include "game/famous/Widget_famousKnowledge.h"
#include "shell/GameDialog.h"

// What a famous level asks for and what mistakes cost, with a knowledge card. It opens before the first shot,
// and again whenever the player asks; it keeps its card meanwhile.
class Dialog_famousReadyTips : public GameDialog {
public:
    explicit Dialog_famousReadyTips(RtAgent& owner); // hidden

    void setInfo(const FamousStage& stage); // once, before it is shown
    void setCurScore(double score);
    void dialogShow();
    void dialogHide(); // nothing when it is closed

    Own<Widget_famousKnowledge> knowledgeWidget;
    Event<bool> evClose; // whether for the first time

private:
    void showLives(bool special);
    void showTargets(const FamousStage& stage);

    bool shown_ = false, isFirst_ = true;
};
