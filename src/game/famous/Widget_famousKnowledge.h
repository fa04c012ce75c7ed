#pragma once

#include <functional>
#include <memory>

#include "game/ready/Action_rewardIcon.h"
#include "shell/GameWidget.h"
#include "shell/InputLock.h"
#include "toolkit/display/WheelProgress.h"

// How the panel of the knowledge card grows out of its button, and goes back.
class Action_famousKnowledge : public GameAction {
public:
    using GameAction::GameAction;
    void knowledgeShow(std::function<void()> done = {});
    void knowledgeHide(std::function<void()> done = {});

private:
    void resize(Point from, Point to, std::function<void()> done);
    Timer resizing_;
    InputLock lock_;
};

// A knowledge card behind a button. Whoever keeps it open for five seconds has earned the level's reward,
// once.
class Widget_famousKnowledge : public GameWidget {
public:
    Widget_famousKnowledge(RtAgent& owner, UIBase& father); // deals the card

    void setGetState(bool got); // whether the reward has been taken
    void isShowOrHide();
    void closeKnowLedge(); // nothing when it is closed

    Event<> evTips; // it opens
    Event<> evGet;  // the card has been read

private:
    void read();
    void burst();
    void shine();

    Own<Action_famousKnowledge> action_;
    Own<Action_rewardIcon> glow_;
    std::shared_ptr<WheelProgress> wheel_;
    Timer reading_;
    bool open_ = false, got_ = false;
};
