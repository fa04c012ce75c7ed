#pragma once

#include <string>

#include "host/Event.h"
#include "host/RtAgent.h"
#include "toolkit/core/algorithm.h"

// Counts whole seconds down to 0. It ends with the agent that it was made from.
class CountDown {
public:
    explicit CountDown(RtAgent& agent) : agent_(agent, "countDown") {}

    void startCountDown(int count); // cancels the one under way
    void finishCountDown();         // at once
    void cancelCountDown();
    void pause() { agent_.pause(); }
    void resume() { agent_.resume(); }

    std::string getCountDownRemainMMSS() const { return getMMSS(remain_); }
    std::string getCountDownRemainHHMMSS() const { return getHHMMSS(remain_); }

    Event<int> evTick; // with the seconds that are left
    Event<> evFinish, evCountDownCanceled;

private:
    void tick();
    void end(const Event<>& event);

    RtAgent agent_;
    Timer timer_;
    int remain_ = 0;
};
