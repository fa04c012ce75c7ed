#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "host/Files.h"
#include "host/RtAgent.h"
#include "host/Socket.h"

namespace server {

// Serves the files of a folder under /upload/ by HTTP: `pool.rev`, `pool.idx.N` and `<path>.<revision>`. An
// empty folder is revision 0: nothing to update.
class UpdateServer {
public:
    explicit UpdateServer(const std::filesystem::path& folder, uint16_t port = 9528); // 0: the system chooses

    uint16_t port() const { return socket_.port(); }
    std::string url() const;

    // For tests: what was asked for, and a reply in the place of the usual one. It is sent as it stands; an
    // empty one leaves the client waiting.
    std::vector<std::string> requests;
    std::function<std::optional<std::string>(const std::string& path)> reply;
    size_t bytesAFrame = 0; // more than 0: send each client so few at a time

private:
    struct Client;
    void frame();
    void serve(Client& client);
    std::string answer(const std::string& path) const;

    RtAgent agent_;
    Files files_;
    ServerSocket socket_;
    std::vector<std::shared_ptr<Client>> clients_;
};

} // namespace server
