#pragma once

#include <functional>
#include <string>

#include "shell/GameAction.h"
#include "shell/GameWidget.h"

// What is called out during a match.

// The referee's line: two seconds each. One that comes while another is shown is lost.
class Widget_msgTips : public GameWidget {
public:
    Widget_msgTips(RtAgent& owner, UIBase& father);
    void tipsPlay(const std::string& text);
    void tipsEnd(); // before its time

private:
    Own<GameAction> motion_;
    Timer hiding_;
    bool isShow_ = false;
};

// A hand sets the rack on the table.
class Action_handBall : public GameAction {
public:
    Action_handBall(UIBase& father, int ballType);
    void handShow(std::function<void()> done) { play("act_ballHands_in", std::move(done)); }
    void handHide(std::function<void()> done) { play("act_ballHands_out", std::move(done)); }
};

// Who breaks. 0: this player.
class Action_firstHand : public GameAction {
public:
    Action_firstHand(UIBase& father, int player);
    void firstHand(std::function<void()> done);
};

// Which balls are this player's: "ballAll" or "ballHalf".
class Action_chooseBall : public GameAction {
public:
    Action_chooseBall(UIBase& father, const std::string& name);
    void choose(std::function<void()> done);

private:
    const std::string name_;
};

// A shot worth praising.
class Action_praise : public GameAction {
public:
    explicit Action_praise(UIBase& father);
    void setVipPraise(bool vip);
    void show(int type, int level, std::function<void()> done);
};
