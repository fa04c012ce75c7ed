#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>

#include "host/Input.h"

// Keys that are held together, such as "ctrl+r": exactly these, and no other.
class KeyMap {
public:
    using Action = std::function<void()>;
    explicit KeyMap(std::map<std::string, Action> actions);

private:
    using Keys = std::set<std::string>;
    static Keys keysOf(const std::string& combination);
    void take(const KeyInput& input);

    std::map<Keys, Action> actions_;
    Keys held_;
    Listener keys_;
};
