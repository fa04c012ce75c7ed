#pragma once

#include <memory>
#include <vector>

#include "game/table/Logic_gameBall.h"
#include "shell/GameAction.h"
#include "shell/GameWidget.h"

// How long the player's chains of pots are, and which ball goes on with the second of them.
class Widget_titleFamous : public GameWidget {
public:
    Widget_titleFamous(RtAgent& owner, UIBase& father);

    // Balls without a miss between them, and balls in the order of their numbers.
    void setComboAmount(int pots, int numbers);
    enum class Chain { pots = 1, numbers = 2 };
    void cueComboAction(Chain chain); // it has grown
    // The ball of the table that is worth more now, which is pointed at; none: there is no such ball.
    void nextBallShow(Logic_gameBall* ball);

private:
    void bring(Logic_gameBall& ball);
    void pointAt(Logic_gameBall& ball);

    std::vector<Own<GameAction>> combos_;
    BallLayer slot_;
    Own<Logic_gameBall> nextBall_;
    Own<GameAction> glow_;
    Own<UIBase> pointed_; // on the ball of the table
    Own<GameAction> pointer_;
};
