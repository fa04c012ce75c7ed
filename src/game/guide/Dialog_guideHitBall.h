#pragma once

#include <functional>

#include "shell/GameDialog.h"

// The coach beside the first lesson. He looks over the edge of his strip, and speaks.
class Action_guideNPC : public GameAction {
public:
    explicit Action_guideNPC(UIBase& father) : GameAction("act_npcGuide", father) { hide(); }
    void appear(std::function<void()> done = {}) { pose("act_npcGuide_appear", std::move(done)); }
    void disappear(std::function<void()> done = {}) { pose("act_npcGuide_disappear", std::move(done)); }
    void stay(std::function<void()> done = {}) { pose("act_npcGuide_stay", std::move(done)); }

private:
    void pose(const char* clip, std::function<void()> done);
};

class Action_guideNPCTalk : public GameAction {
public:
    explicit Action_guideNPCTalk(UIBase& father);

    // One of the five tips, from 1. Its voice starts with the callback.
    void appear(int tip, std::function<void()> done = {});
    void disappear(std::function<void()> done = {}); // and falls silent
    void wait(std::function<void()> done = {});
};

// A finger that turns the aim, to show how it is done.
class Action_guideFinger : public GameAction {
public:
    explicit Action_guideFinger(UIBase& father) : GameAction("act_guideFinger", father) { hide(); }
    Event<Point> evAim; // where it touches the screen, each frame

    void startMove();
    void stopMove();

private:
    bool isShown_ = false;
    Listener frames_;
};

// What lies over the table in the first lesson. It takes no touches.
class Dialog_guideHitBall : public GameDialog {
public:
    Dialog_guideHitBall();

    Own<Action_guideNPC> NPCAction;
    Own<Action_guideNPCTalk> talkAction;
    Own<Action_guideFinger> fingerAction;

    void titleTipsShow(int tip = 1); // in a few words

private:
    int title_ = 0;
};
