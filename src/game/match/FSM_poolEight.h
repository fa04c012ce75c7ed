#pragma once

#include "game/match/StateMachine.h"
#include "host/Own.h"

class Logic_poolEight;

// What the server's messages do to a match between two, one at a time, and none while balls roll.
class FSM_poolEight : public StateMachine {
public:
    FSM_poolEight(RtAgent& owner, Logic_poolEight& pool8);

    void onReceive(const std::string& event, Record push) override;

    enum State { PLAYER0 = 1, PLAYER1, END }; // who is at the table; the result is known
    void setBallMoving(bool moving) { isBallMoving_ = moving; }
    bool isBallMoving() const { return isBallMoving_; }
    // The player has come back, and knows the table as it is in that turn: what was still to be shown of the
    // time before it is over.
    void forgetTable(int turn);
    bool isResultQueued() const;
    void skipToResult(); // what was still to be shown before it is over
    static bool isResult(const std::string& event) { return event == "play.win" || event == "play.lose"; }

private:
    bool can(const std::string&) const override { return !isBallMoving_; }
    void turn(const Record& push, int player);
    void end(const Record& push, const char* result, int tip);

    Logic_poolEight& pool8_;
    bool isBallMoving_ = false;
};
