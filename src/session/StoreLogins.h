#pragma once

#include <functional>
#include <map>
#include <string>

#include "host/Record.h"

// The sign-ins of app stores, by channel, that a phone's host application offers as a part of the App. The
// desktop has none.
struct StoreLogins {
    // The account has the store's `session` and, where the store tells it, `uid`.
    using Answer = std::function<void(const Record& err, const Record& account)>;
    std::map<std::string, std::function<void(Answer)>> login;
    // Asks the player whether to leave: "exit" ends the game.
    std::map<std::string, std::function<void(std::function<void(const std::string& state)>)>> exit;
};
