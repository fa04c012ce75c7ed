#include "game/developer/KeyMap.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

#include "host/App.h"
#include "toolkit/core/text.h"

namespace {

// "Left Ctrl" and "ctrl" are "control", and case doesn't count.
std::string plainName(std::string key) {
    std::transform(key.begin(), key.end(), key.begin(), [](unsigned char c) { return std::tolower(c); });
    if (key.ends_with("ctrl")) return "control";
    if (key.ends_with("alt")) throw std::invalid_argument("Orvik无法识别Alt键，请改用其他按键");
    return key;
}

} // namespace

KeyMap::KeyMap(std::map<std::string, Action> actions) {
    for (auto& [combination, action] : actions) actions_[keysOf(combination)] = std::move(action);
    keys_ = the<Input>().evKey.add([this](const KeyInput& input) { take(input); });
}

KeyMap::Keys KeyMap::keysOf(const std::string& combination) {
    Keys keys;
    for (const std::string& key : split(combination, "+")) keys.insert(plainName(key));
    return keys;
}

void KeyMap::take(const KeyInput& input) {
    if (input.key.ends_with("Alt")) return;
    const std::string key = plainName(input.key);
    if (!input.down) {
        held_.erase(key);
        return;
    }
    if (!held_.insert(key).second) return; // the keyboard repeats what is held
    if (auto found = actions_.find(held_); found != actions_.end()) found->second();
}
