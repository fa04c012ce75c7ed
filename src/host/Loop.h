#pragma once

#include <memory>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

#include "host/RtAgent.h"

// The clock and the steps of the program: 60 a second on every display. Driven by the wall clock, or by hand
// in tests.
class Loop {
public:
    static constexpr double step = 1.0 / 60;

    Loop();
    ~Loop();

    double now() const { return now_; } // seconds, the one clock of frames and touches
    int frame() const { return frame_; }
    RtAgent& root() { return *root_; }

    // One frame without input or display: all that follows.
    void advance(double seconds = step);
    // Begins a frame: the clock and the time of every agent that isn't paused move on.
    void moveClock(double seconds = step);
    // Calls the frame listeners and timers of all agents. What is added during a frame waits for the next.
    void runAgents();
    // Frees what was buried, at the end of a frame.
    void freeBuried();

    // An exception that reached the border of a callback: printed, and the game goes on.
    // Tests read the count: a test fixture fails when it has grown.
    void report(const char* where, const std::exception& error);
    int errors() const { return errors_; }
    Event<const std::string&, const std::string&>
        evError; // where, and what: each time, for the developer's log

private:
    friend void bury(std::shared_ptr<void>, const std::function<void()>&);
    double now_ = 0;
    int frame_ = 0, errors_ = 0;
    bool running_ = false;
    std::set<std::string> reported_;
    std::unique_ptr<RtAgent> root_;
    std::vector<std::shared_ptr<void>> buried_;
};

// Runs a callback at the border of the loop: what it throws is reported.
template <class F>
void guarded(Loop& loop, const char* where, F&& callback) {
    try {
        callback();
    } catch (const std::exception& error) {
        loop.report(where, error);
    }
}
