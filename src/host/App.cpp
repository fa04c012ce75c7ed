#include "host/App.h"

#include <algorithm>
#include <atomic>

#include "host/Loop.h"
#include "host/makeCurrent.h"

namespace {
App* newest = nullptr;
}

App::App() : previous_(newest) {
    newest = this;
}

App::~App() {
    while (!order_.empty()) {
        // What the last part has let go of may need the earlier ones, down to its memory.
        if (Loop* loop = find<Loop>()) loop->freeBuried();
        std::shared_ptr<void> last = std::move(order_.back()); // what it lets go of may add a part
        order_.pop_back();
        void* part = last.get();
        last.reset();
        std::replace(parts_.begin(), parts_.end(), part, static_cast<void*>(nullptr));
    }
    newest = previous_;
}

App& App::current() {
    if (!newest) throw std::logic_error("no App has been built");
    return *newest;
}

App* App::currentIf() {
    return newest;
}

void makeCurrent(App& app) {
    newest = &app;
}

size_t App::nextId() {
    static std::atomic<size_t> next = 0;
    return next++;
}
