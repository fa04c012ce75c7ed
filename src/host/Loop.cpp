#include "host/Loop.h"

#include <fmt/format.h>

#include "host/App.h"
#include "host/Own.h"
#include "host/print.h"

Loop::Loop() : root_(new RtAgent(*this)) {}

Loop::~Loop() {
    freeBuried();
    root_.reset();
    freeBuried();
}

void Loop::advance(double seconds) {
    moveClock(seconds);
    runAgents();
    freeBuried();
}

void Loop::moveClock(double seconds) {
    if (running_) throw std::logic_error("a frame cannot run inside a callback of another");
    now_ += seconds;
    ++frame_;
    root_->advanceAll(seconds);
}

void Loop::runAgents() {
    running_ = true;
    root_->runAll();
    running_ = false;
}

void Loop::freeBuried() {
    // What was buried last goes first, and what it buries in turn before the rest: an owner, with its parts,
    // before the widgets that they refer to.
    while (!buried_.empty()) {
        const std::shared_ptr<void> last = std::move(buried_.back());
        buried_.pop_back();
    }
}

void Loop::report(const char* where, const std::exception& error) {
    ++errors_;
    // A frame listener that fails does so 60 times a second; saying it once is enough.
    const std::string place = *where ? where : "a callback";
    std::string line = fmt::format("error in {}: {}\n", place, error.what());
    if (reported_.insert(line).second) print(stderr, "{}", line);
    evError(place, error.what());
}

void bury(std::shared_ptr<void> object, const std::function<void()>& remove) {
    App* app = App::currentIf();
    Loop* loop = app ? app->find<Loop>() : nullptr;
    if (!loop) {
        if (remove) remove();
        return;
    }
    if (remove) guarded(*loop, "remove", remove);
    loop->buried_.push_back(std::move(object));
}
