#pragma once

#include <memory>
#include <stdexcept>
#include <vector>

#include "host/RtAgent.h"

// The clock and the steps of the program: 60 a second on every display. One step calls the frame listeners
// and timers of all agents and frees what was removed. Driven by the wall clock, or by hand in tests.
class Loop {
public:
    static constexpr double step = 1.0 / 60;

    Loop();
    ~Loop();

    double now() const { return now_; } // seconds, the one clock of frames and touches
    RtAgent& root() { return *root_; }

    // Moves the clock and runs one step of all agents.
    void advance(double seconds = step);
    // Frees what was buried. The host calls it after drawing; advance() does when there is no display.
    void freeBuried();

    // An exception that reached the border of a callback: printed, and the game goes on.
    // Tests read the count: a test fixture fails when it has grown.
    void report(const char* where, const std::exception& error);
    int errors() const { return errors_; }

private:
    friend void bury(std::shared_ptr<void>);
    double now_ = 0;
    int errors_ = 0;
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
