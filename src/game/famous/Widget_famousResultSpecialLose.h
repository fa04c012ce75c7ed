#pragma once

#include <memory>
#include <string>

#include "game/famous/Config_knowledge.h"
#include "shell/GameWidget.h"
#include "toolkit/display/WheelProgress.h"

// After a lost special level: two questions, ten seconds each, that win lives. Who plays with VIP may rather
// play the level once more. Its owner asks the server about each answer.
class Widget_famousResultSpecialLose : public GameWidget {
public:
    Widget_famousResultSpecialLose(RtAgent& owner, UIBase& father);

    void setAnswered(int count) { step_ = count + 1; } // before the program ended amid the questions
    void showVipChoice();                              // between them and another try
    void startAnswer();
    void nextQuestion(int lives); // what the last answer has won

    Event<const std::string&, int> evAnswer; // the card's id, and the answer from 1
    Event<int> evAnswerEnd;                  // what both have won
    Event<> evReplay;

private:
    static constexpr int questions = 2;
    void ask(const KnowledgeCard* card);
    void answer(int choice);
    void setTime(double part);
    void showMarks(bool on);
    void enableChoices(bool on);
    UIBase& part(const char* kind, int number) const;

    std::shared_ptr<WheelProgress> wheel_;
    Timer thinking_;
    const KnowledgeCard* card_ = nullptr;
    std::shared_ptr<Picture> picture_;
    int step_ = 1, won_ = 0;
};
