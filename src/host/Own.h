#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <utility>

// What stands on the screen or holds timers can be taken down at any moment, even by its own button:
// `remove` ends it at once, and is safe twice.
class Removable {
public:
    virtual ~Removable() = default;
    virtual void remove() = 0;
};

// Runs `remove`, whose exceptions are reported, and keeps the object's memory until the end of the frame.
void bury(std::shared_ptr<void> object, const std::function<void()>& remove = {});

// Holds a Removable. Letting go of it calls `remove` at once and frees the memory at the end of the frame.
template <class T>
class Own {
public:
    Own() = default;
    Own(std::unique_ptr<T> object) : object_(std::move(object)) {}
    template <class U>
    Own(Own<U>&& other) : object_(other.release()) {}
    Own(Own&& other) noexcept = default;
    Own& operator=(Own&& other) noexcept {
        if (this != &other) {
            reset();
            object_ = std::move(other.object_);
        }
        return *this;
    }
    ~Own() { reset(); }

    void reset() {
        if (std::shared_ptr<T> object = std::move(object_)) bury(object, [&] { object->remove(); });
    }
    std::unique_ptr<T> release() { return std::move(object_); }

    T* get() const { return object_.get(); }
    // Using an empty one is a mistake that throws.
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!object_) throw std::logic_error("an empty Own was used");
        return *object_;
    }
    explicit operator bool() const { return object_ != nullptr; }

private:
    std::unique_ptr<T> object_;
};

template <class T, class... Args>
Own<T> own(Args&&... args) {
    return Own<T>(std::make_unique<T>(std::forward<Args>(args)...));
}
