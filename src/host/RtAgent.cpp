#include "host/RtAgent.h"

#include "host/App.h"
#include "host/Loop.h"

struct Timer::Work {
    std::function<void(double, double)> everyFrame{}; // or:
    std::function<void()> onTime{};
    double due = 0, period = 0;
    int count = 0; // calls left, 0: no end
    int madeInFrame = 0;
    bool live = true;

    void run(double time, double step) {
        // A little early rather than a frame late: times are sums of steps.
        constexpr double tolerance = 1e-6;
        if (everyFrame) return everyFrame(time, step);
        if (due > time + tolerance) return;
        if (count == 1) live = false;
        if (count > 0) --count;
        due = period > step ? due + period : time;
        onTime();
    }
};

void Timer::cancel() {
    if (auto work = work_.lock()) work->live = false;
    work_.reset();
}

bool Timer::active() const {
    auto work = work_.lock();
    return work && work->live;
}

struct RtAgent::State : std::enable_shared_from_this<State> {
    State(RtAgent* agent, Loop& l, State* above, std::string n)
        : self(agent), loop(l), parent(above), name(std::move(n)) {}

    RtAgent* self;
    Loop& loop;
    State* parent;
    std::string name;
    std::vector<std::shared_ptr<State>> children;
    std::vector<std::shared_ptr<Timer::Work>> works;
    std::vector<std::shared_ptr<State>> awake; // of the root: all agents whose time moved in this frame
    double time = 0, step = 0, ratio = 1;
    bool paused = false, removed = false;

    void advance(double seconds, std::vector<std::shared_ptr<State>>& moved) {
        if (paused) return;
        step = seconds * ratio;
        time += step;
        moved.push_back(shared_from_this());
        for (auto& child : children) child->advance(step, moved);
    }

    bool frozen() const { return paused || (parent && parent->frozen()); }

    void run() {
        // By index: a callback may add work, which waits for the next frame, or end all of it.
        for (size_t i = 0; i < works.size() && !frozen(); ++i) {
            std::shared_ptr<Timer::Work> work = works[i];
            if (work->live && work->madeInFrame != loop.frame())
                guarded(loop, name.c_str(), [&] { work->run(time, step); });
        }
        dropDead(works);
    }

    void clear() {
        for (auto& work : works) work->live = false;
        dropDead(works);
    }

    void end() {
        if (removed) return;
        removed = true;
        self->life_.reset();
        clear();
        for (auto& child : std::exchange(children, {})) child->end();
        if (parent) std::erase(parent->children, shared_from_this());
        parent = nullptr;
        guarded(loop, "evDestroyed", [this] { self->evDestroyed(); });
    }
};

RtAgent::RtAgent(Loop& loop)
    : state_(std::make_shared<State>(this, loop, nullptr, "root")), life_(std::make_shared<char>()) {}

RtAgent::RtAgent(RtAgent& parent, std::string name)
    : state_(std::make_shared<State>(this, parent.state_->loop, parent.state_.get(), std::move(name))) {
    if (parent.removed()) {
        state_->removed = true;
        state_->parent = nullptr;
        return;
    }
    life_ = std::make_shared<char>();
    parent.state_->children.push_back(state_);
}

RtAgent::~RtAgent() {
    state_->end();
}

RtAgent& RtAgent::root() {
    return the<Loop>().root();
}

void RtAgent::remove() {
    auto state = state_; // a listener of evDestroyed may free this agent
    if (state->parent) state->end();
}

bool RtAgent::removed() const {
    return state_->removed;
}

double RtAgent::time() const {
    return state_->time;
}

void RtAgent::pause() {
    state_->paused = true;
}

void RtAgent::resume() {
    state_->paused = false;
}

bool RtAgent::paused() const {
    return state_->paused;
}

void RtAgent::setTimeRatio(double ratio) {
    state_->ratio = ratio;
}

double RtAgent::timeRatio() const {
    return state_->ratio;
}

Timer RtAgent::everyFrame(std::function<void(double, double)> callback) {
    return add({.everyFrame = std::move(callback)});
}

Timer RtAgent::wait(double seconds, std::function<void()> callback) {
    return add({.onTime = std::move(callback), .due = time() + seconds, .count = 1});
}

Timer RtAgent::interval(double period, std::function<void()> callback, int count) {
    return add({.onTime = std::move(callback), .due = time() + period, .period = period, .count = count});
}

Timer RtAgent::add(Timer::Work work) {
    if (removed()) return {};
    work.madeInFrame = state_->loop.frame();
    auto& kept = state_->works.emplace_back(std::make_shared<Timer::Work>(std::move(work)));
    return Timer(kept);
}

void RtAgent::clear() {
    state_->clear();
}

void RtAgent::advanceAll(double seconds) {
    state_->awake.clear();
    state_->advance(seconds, state_->awake);
}

void RtAgent::runAll() {
    for (auto& state : std::exchange(state_->awake, {})) state->run();
}

const std::string& RtAgent::name() const {
    return state_->name;
}

void RtAgent::eachChild(const std::function<void(RtAgent&)>& visit) const {
    for (auto& child : std::vector(state_->children)) visit(*child->self);
}
