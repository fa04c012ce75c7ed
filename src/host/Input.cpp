#include "host/Input.h"

#include <algorithm>

#include "host/App.h"
#include "host/Loop.h"

void Input::touch(TouchKind kind, double x, double y, int index) {
    waiting_.push_back(TouchInput{index, kind, x, y, 0});
    if (kind == TouchKind::down) down_.insert(index);
    if (kind == TouchKind::up) down_.erase(index);
}

void Input::cancelTouches() {
    // Phones end a finger that they take away like any other, in the same moment.
    for (auto& input : waiting_)
        if (auto* touch = std::get_if<TouchInput>(&input); touch && touch->kind == TouchKind::up)
            touch->kind = TouchKind::cancel;
    for (int index : std::exchange(down_, {})) waiting_.push_back(TouchInput{index, TouchKind::cancel});
    fingers_.clear();
}

void Input::key(std::string key, bool down) {
    waiting_.push_back(KeyInput{down, std::move(key)});
}

void Input::type(std::string text) {
    waiting_.push_back(std::move(text));
}

void Input::finger(long long id, TouchKind kind, double x, double y) {
    if (kind == TouchKind::down) {
        int free = 1;
        for (bool taken = true; taken; free += taken)
            taken = std::any_of(fingers_.begin(), fingers_.end(), [&](auto& f) { return f.second == free; });
        fingers_.emplace(id, free);
    }
    auto found = fingers_.find(id);
    if (found == fingers_.end()) return;
    touch(kind, x, y, found->second);
    if (kind == TouchKind::up) fingers_.erase(found);
}

void Input::dispatch(double now) {
    for (auto& input : std::exchange(waiting_, {})) {
        if (auto* touch = std::get_if<TouchInput>(&input)) touch->time = now;
        guarded(the<Loop>(), "input", [&] { std::visit([&](auto& one) { handOut(one); }, input); });
    }
}

void Input::handOut(const TouchInput& touch) {
    if (!overTouch || !overTouch(touch)) evTouch(touch);
}

void Input::handOut(const KeyInput& key) {
    if (!overKey || !overKey(key)) evKey(key);
}

void Input::handOut(const std::string& text) {
    if (!overText || !overText(text)) evText(text);
}
