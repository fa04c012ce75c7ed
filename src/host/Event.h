#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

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

    [[nodiscard]] Listener add(Function function) {
        if (!state_) state_ = std::make_shared<State>();
        auto live = std::make_shared<bool>(true);
        state_->entries.push_back({live, std::move(function)});
        return Listener(live);
    }
    // For a listener that stays as long as the event.
    void always(Function function) { add(std::move(function)).detach(); }

    void dispatch(Args... args) const {
        if (!state_) return;
        std::shared_ptr<State> state = state_;
        ++state->depth;
        Leave leave{*state};
        // By index: a listener may add others, which the count leaves out of this round. The entry is held
        // by value of its pointer, since the vector may move.
        for (size_t i = 0, count = state->entries.size(); i < count && i < state->entries.size(); ++i) {
            std::shared_ptr<bool> live = state->entries[i].live;
            if (!*live) continue;
            std::shared_ptr<Function> function = state->entries[i].function;
            (*function)(args...);
        }
    }
    void operator()(Args... args) const { dispatch(args...); }

    void clear() {
        if (!state_) return;
        for (auto& entry : state_->entries) *entry.live = false;
        state_->sweep();
    }
    bool empty() const {
        if (!state_) return true;
        for (auto& entry : state_->entries)
            if (*entry.live) return false;
        return true;
    }

private:
    struct Entry {
        Entry(std::shared_ptr<bool> l, Function f)
            : live(std::move(l)), function(std::make_shared<Function>(std::move(f))) {}
        std::shared_ptr<bool> live;
        std::shared_ptr<Function> function;
    };
    struct State {
        std::vector<Entry> entries;
        int depth = 0;
        void sweep() {
            if (depth == 0) std::erase_if(entries, [](const Entry& entry) { return !*entry.live; });
        }
    };
    struct Leave {
        State& state;
        ~Leave() {
            --state.depth;
            state.sweep();
        }
    };

    std::shared_ptr<State> state_;
};
