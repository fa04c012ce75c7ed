#pragma once

#include <memory>

#include "game/table/Logic_gameBall.h"

// Stands for the opponent while one is sought: a ball that turns and is another one each time its back shows.
class Logic_ladderBall : public Removable {
public:
    Logic_ladderBall(RtAgent& owner, UIBase& father) : agent_(owner, "ball"), layer_(father) {}
    void remove() override { agent_.remove(); }

    void StartMatch();
    void endMatch();

private:
    void changeFace();

    RtAgent agent_;
    BallLayer layer_;
    Own<Logic_gameBall> ball_;
    Timer turning_;
};
