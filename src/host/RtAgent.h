#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "host/Event.h"

class Loop;

// A frame listener, a time-out or an interval of an agent. Cancelling a finished one does nothing, and
// letting go of the handle leaves it running.
class Timer {
public:
    Timer() = default;
    void cancel();
    bool active() const;

private:
    friend class RtAgent;
    struct Work;
    explicit Timer(std::weak_ptr<Work> work) : work_(std::move(work)) {}
    std::weak_ptr<Work> work_;
};

// The runtime agent: owner of everything that waits or repeats. Whatever was started on it, or on an agent
// made from it, ends with it; no callback ever runs after that.
class RtAgent {
public:
    explicit RtAgent(RtAgent& parent, std::string name = {});
    ~RtAgent();
    RtAgent(const RtAgent&) = delete;
    RtAgent& operator=(const RtAgent&) = delete;

    // The agent of the whole process, never removed.
    static RtAgent& root();

    // Ends all timers and child agents, then fires evDestroyed once. Safe twice and from its own callback.
    void remove();
    bool removed() const;
    Event<> evDestroyed;

    // Seconds since the agent was made, less its pauses, times its ratio. Both hold for its children too.
    double time() const;
    void pause();
    void resume();
    bool paused() const;
    void setTimeRatio(double ratio);
    double timeRatio() const;

    // Called every frame with the agent's time and the step, from the next frame on.
    Timer everyFrame(std::function<void(double time, double step)> callback);
    // Called once; a time of 0 means the next frame, never inside this call.
    Timer wait(double seconds, std::function<void()> callback);
    Timer nextFrame(std::function<void()> callback) { return wait(0, std::move(callback)); }
    // First called after one whole period; count 0 repeats for ever. At most one call a frame: after a long
    // frame the missed ones follow.
    Timer interval(double period, std::function<void()> callback, int count = 0);
    // Cancels every timer and frame listener of this agent, not those of its children.
    void clear();

    // A callback that does nothing once this agent is gone: for answers that come in a later frame.
    template <class F>
    auto guard(F callback) {
        return [alive = std::weak_ptr<void>(life_), callback = std::move(callback)](auto&&... args) mutable {
            if (!alive.expired()) callback(std::forward<decltype(args)>(args)...);
        };
    }

    // A listener that ends with this agent: for events that outlive it, like those of the system.
    template <class... Args, class F>
    void listen(Event<Args...>& event, F function) {
        if (removed()) return;
        auto listener = std::make_shared<Listener>(event.add(std::move(function)));
        evDestroyed.always([listener] { listener->remove(); });
    }

    const std::string& name() const;
    // For the developer tools: visits the child agents.
    void eachChild(const std::function<void(RtAgent&)>& visit) const;

private:
    friend class Loop;
    struct State;
    explicit RtAgent(Loop& loop); // the root
    void advanceAll(double seconds);
    void runAll();
    Timer add(Timer::Work work);

    std::shared_ptr<State> state_;
    std::shared_ptr<char> life_; // gone as soon as the agent is removed
};
