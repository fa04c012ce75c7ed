#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "shell/GameAction.h"
#include "shell/GameWidget.h"
#include "toolkit/sprites/Animation.h"

using SpritePtr = std::shared_ptr<::Sprite>;

// Two lives of the famous mode, or one, as a ball or its lower half, which can light up.
struct LifeBall {
    SpritePtr sprite;
    Own<GameAction> glow;
};

// A hole of the title bar for one ball.
class Widget_titleBall : public GameWidget {
public:
    Widget_titleBall(RtAgent& owner, UIBase& father, int index) // from 1
        : GameWidget(owner, "slt_titleBall", father), index_(index) {}

    SpritePtr initTargetBallAni(int ball);
    LifeBall initLifeBallAni(int lives); // what this hole shows of so many
    LifeBall initLifeBallWithAN(const std::string& motion);

private:
    const int index_;
};

// A row of holes: with the balls that somebody still has to pot, or with lives.
class Widget_titleBallBg : public GameWidget {
public:
    Widget_titleBallBg(RtAgent& owner, UIBase& father) : GameWidget(owner, "unit_titleBallBg", father) {}

    void initTargetHoles(int count);
    void initTargetBalls(int group); // 7: 1 to 7; 15: 15 to 9; when they are gone, the 8
    void initRadTBalls(const std::vector<int>& balls);
    void targetBallsInBagAni(int ball); // nothing when the row doesn't show it

    void initLifeBalls(int lives);
    void loseLifeBalls(int count); // one or two
    void addLifeBalls(int count);
    int getLives() const { return havedLife_; }

private:
    void clearBalls();
    void glowNext(size_t ball);
    void playLast(const char* motion, std::function<void()> done);
    void halve();
    void dropLast();

    std::vector<Own<Widget_titleBall>> holes_;
    std::map<int, SpritePtr> balls_;
    std::vector<LifeBall> lifes_;
    int havedLife_ = 0;
    bool leadsToEight_ = false;
    Timer glowing_;
};
