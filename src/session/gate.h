#pragma once

#include <functional>
#include <string>

#include "session/Connection.h"

// Asks the gate at "host:port" where the game server is: its message has `host` and `port`. The gate's
// connection stays as long as the one it led to.
Own<Connection> askGate(RtAgent& owner, const std::string& address,
                        std::function<void(const Record& message)> answered);
