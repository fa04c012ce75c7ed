#pragma once

#include <array>
#include <functional>

#include "game/card/Logic_generalTitle.h"
#include "game/friends/Widget_chatFriendBtn.h"
#include "game/lobby/Widget_mainMaster.h"
#include "game/lobby/lobbyActions.h"
#include "shell/GameScene.h"

// The lobby as it is seen: a room wider than the screen, with the modes as six balls. It says what was
// touched, and decides nothing.
class Scene_main : public GameScene {
public:
    Scene_main();

    static constexpr int ballCount = 6;
    struct BallState {
        bool actState = false, btnState = false; // it is lit and moves; it can be tapped
    };
    using BallStates = std::array<BallState, ballCount>;
    using Done = std::function<void()>;
    void setBallsState(const BallStates& states);                      // at once
    void setGuideBallsState(const BallStates& states, Done done);      // one ball comes in after another
    void setOneBallState(int ball, const BallState& state, Done done); // 1 to 6
    bool getBallState(int ball) const { return balls_.at(ball - 1)->getBallActState(); }

    void showBallClickFX(int ball);
    void showCueClickFX();
    void showLock(const std::string& door, bool isLocked); // "ball_02", "ball_03" or "cue"
    void setMailState(bool news) { symbols["spi_mainui_mail_newmsg"].setVisible(news); }
    void setTaskState(bool news) { news ? task_->haveReceiveTask() : task_->noReceiveTask(); }

    Logic_generalTitle& title() { return *title_; }
    Widget_mainMaster& host() { return *host_; }

    Event<> evMaster, evClub, evFamous, evLadder, evLeague, evTopActivity; // the balls
    Event<> evCueBox, evTask, evMarket, evFriend, evMail, evNotice, evRank, evTeach;

private:
    void listen();
    void registerScroll();
    void bringIn(int ball, Done done);
    void start(int ball);
    void bringInFrom(int ball, const BallStates& states, const Done& done);

    Own<Logic_generalTitle> title_;
    Own<Widget_mainMaster> host_;
    Own<Widget_chatFriendBtn> chat_;
    std::array<Own<Action_mainBall>, ballCount> balls_;
    Own<Action_mainCue> cue_;
    Own<Action_mainTask> task_;
    Own<Action_guideMainBallFX> ballHint_;
    Own<Action_guideMainCueFX> cueHint_;
};
