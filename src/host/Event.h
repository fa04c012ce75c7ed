#pragma once

#include <algorithm>
#include <functional>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

// Drops the entries that are no longer live. What they hold may come back to the list while it is freed, so
// that happens last.
template <class Entry>
void dropDead(std::vector<std::shared_ptr<Entry>>& entries) {
    auto dead =
        std::stable_partition(entries.begin(), entries.end(), [](const auto& entry) { return entry->live; });
    std::vector<std::shared_ptr<Entry>> freed(std::make_move_iterator(dead),
                                              std::make_move_iterator(entries.end()));
    entries.erase(dead, entries.end());
}

// Removes its listener from the event when it dies. Outliving the event does no harm.
class Listener {
public:
    Listener() = default;
    explicit Listener(std::weak_ptr<bool> live) : live_(std::move(live)) {}
    Listener(Listener&& other) noexcept = default;
    Listener& operator=(Listener&& other) noexcept {
        if (this != &other) {
            remove();
            live_ = std::move(other.live_);
        }
        return *this;
    }
    ~Listener() { remove(); }

    void remove() {
        if (auto live = live_.lock()) *live = false;
        live_.reset();
    }
    // Leaves the listener in place for as long as the event lives.
    void detach() { live_.reset(); }

private:
    std::weak_ptr<bool> live_;
};

// An object keeps all its listeners in one member, which ends them with it.
class Listeners {
public:
    Listeners& operator+=(Listener listener) {
        listeners_.push_back(std::move(listener));
        return *this;
    }
    void clear() { listeners_.clear(); }

private:
    std::vector<Listener> listeners_;
};

// Calls its listeners in the order in which they were added. One removed during a dispatch is not called,
// one added is called from the next dispatch on, and a listener may destroy the event itself. An event that
// nobody ever listened to costs no memory of its own, so objects can have many.
template <class... Args>
class Event {
public:
    using Function = std::function<void(Args...)>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;
    ~Event() { clear(); }

    [[nodiscard]] Listener add(Function function) { return add(std::move(function), false); }
    // For the next dispatch alone.
    [[nodiscard]] Listener once(Function function) { return add(std::move(function), true); }
    // For a listener that stays as long as the event.
    void always(Function function) { add(std::move(function)).detach(); }

    void dispatch(Args... args) const {
        if (!state_) return;
        std::shared_ptr<State> state = state_;
        Dispatching dispatching{*state};
        // By index, since a listener may add others; the count leaves those out of this round.
        for (size_t i = 0, count = state->entries.size(); i < count; ++i) {
            Entry& entry = *state->entries[i];
            if (!entry.live) continue;
            if (entry.once) entry.live = false;
            entry.function(args...);
        }
    }
    void operator()(Args... args) const { dispatch(args...); }

    void clear() {
        if (!state_) return;
        for (auto& entry : state_->entries) entry->live = false;
        state_->sweep();
    }
    bool empty() const {
        return !state_ || std::none_of(state_->entries.begin(), state_->entries.end(),
                                       [](const auto& entry) { return entry->live; });
    }

private:
    struct Entry {
        Entry(Function f, bool o) : once(o), function(std::move(f)) {}
        bool live = true, once;
        Function function;
    };
    struct State {
        std::vector<std::shared_ptr<Entry>> entries;
        int depth = 0;

        void sweep() {
            if (depth == 0) dropDead(entries);
        }
    };
    struct Dispatching {
        State& state;
        explicit Dispatching(State& s) : state(s) { ++state.depth; }
        ~Dispatching() {
            --state.depth;
            state.sweep();
        }
    };

    Listener add(Function function, bool once) {
        if (!state_) state_ = std::make_shared<State>();
        state_->sweep();
        auto& entry = state_->entries.emplace_back(std::make_shared<Entry>(std::move(function), once));
        return Listener(std::shared_ptr<bool>(entry, &entry->live));
    }

    std::shared_ptr<State> state_;
};
