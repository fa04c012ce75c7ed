#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

// Owns everything that lives as long as the program, in the order in which it is built: the host's parts
// first, then those of the layers above. `the<Files>()` is the current program's part of that type. A test
// builds a fresh App and throws it away; there is no other global state.
class App {
public:
    App();
    ~App();
    App(const App&) = delete;
    App& operator=(const App&) = delete;

    static App& current();
    static App* currentIf(); // null before the first App and after the last

    template <class T, class... Args>
    T& add(Args&&... args) {
        auto part = std::make_shared<T>(std::forward<Args>(args)...);
        size_t id = idOf<T>();
        if (parts_.size() <= id) parts_.resize(id + 1);
        if (parts_[id]) throw std::logic_error(std::string("part added twice: ") + typeid(T).name());
        parts_[id] = part.get();
        order_.push_back(part);
        return *part;
    }

    template <class T>
    T* find() {
        size_t id = idOf<T>();
        return id < parts_.size() ? static_cast<T*>(parts_[id]) : nullptr;
    }

    template <class T>
    T& get() {
        if (T* part = find<T>()) return *part;
        throw std::logic_error(std::string("missing part: ") + typeid(T).name());
    }

private:
    static size_t nextId();
    template <class T>
    static size_t idOf() {
        static const size_t id = nextId();
        return id;
    }

    App* previous_;
    std::vector<void*> parts_;
    std::vector<std::shared_ptr<void>> order_;
};

template <class T>
T& the() {
    return App::current().get<T>();
}

// The same for a small part that a few functions keep for themselves: made at its first use.
template <class T>
T& theOrNew() {
    T* found = App::current().find<T>();
    return found ? *found : App::current().add<T>();
}
