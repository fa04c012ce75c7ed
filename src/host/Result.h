#pragma once

#include <optional>
#include <string>
#include <utility>

// A value, or why there is none: for what can go wrong in the world (a file, a reply, a drop).
template <class T>
class Result {
public:
    Result(T value) : value_(std::move(value)) {}
    static Result failure(std::string error) {
        Result result;
        result.error_ = std::move(error);
        return result;
    }

    explicit operator bool() const { return value_.has_value(); }
    T& operator*() { return *value_; }
    const T& operator*() const { return *value_; }
    T* operator->() { return &*value_; }
    const T* operator->() const { return &*value_; }
    const std::string& error() const { return error_; } // empty on success

private:
    Result() = default;
    std::optional<T> value_;
    std::string error_;
};
