/*
 * Opens a connection to the gate and hands its messages on without their command name. A failure
 * is only printed and doesn't reach `answered`, so a caller that must go on needs a timer of its
 * own.
 */
#include "session/gate.h"

#include <stdexcept>

#include "host/print.h"

Own<Connection> askGate(RtAgent& owner, const std::string& address,
                        std::function<void(const Record& message)> answered) {
    const size_t colon = address.find(':');
    // The first colon parts host and port. std::stoi below throws as well when no number follows
    // it.
    if (colon == std::string::npos) throw std::invalid_argument("gate without a port: " + address);
    Connection::Handler handler;
    handler.onRequest = [answered = std::move(answered)](const std::string&, const Record& message) {
        answered(message);
    };
    return own<Connection>(owner, address.substr(0, colon),
                           static_cast<uint16_t>(std::stoi(address.substr(colon + 1))), std::move(handler),
                           [](const std::string& error) {
                               if (!error.empty()) print("gate: {}\n", error);
                           });
}
