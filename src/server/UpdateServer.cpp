#include "server/UpdateServer.h"

#include <fmt/core.h>

#include <cstdlib>
#include <stdexcept>

namespace server {

namespace {

constexpr std::string_view root = "/upload/";
constexpr size_t mostRequest = 1 << 16;
constexpr size_t mostClients = 32, mostKept = 1000;

std::string decoded(std::string_view url) {
    std::string path;
    for (size_t i = 0; i < url.size(); ++i) {
        if (url[i] == '%' && i + 2 < url.size()) {
            path += static_cast<char>(std::strtol(std::string(url.substr(i + 1, 2)).c_str(), nullptr, 16));
            i += 2;
        } else {
            path += url[i];
        }
    }
    return path;
}

} // namespace

struct UpdateServer::Client {
    Socket socket;
    std::string request, reply;
    bool answered = false;
};

UpdateServer::UpdateServer(const std::filesystem::path& folder, uint16_t port)
    : agent_(RtAgent::root(), "update server"), files_({}, folder), socket_(port) {
    if (!socket_.isOpen()) throw std::runtime_error("update server: " + socket_.error());
    if (!files_.exists("@data://pool.rev")) files_.write("@data://pool.rev", "0\n");
    agent_.everyFrame([this](double, double) { frame(); });
}

std::string UpdateServer::url() const {
    return fmt::format("http://127.0.0.1:{}{}", port(), root);
}

void UpdateServer::frame() {
    for (Socket socket; socket_.accept(socket);) {
        if (clients_.size() == mostClients) clients_.erase(clients_.begin());
        clients_.push_back(std::make_shared<Client>());
        clients_.back()->socket = std::move(socket);
    }
    for (auto& client : clients_) serve(*client);
    std::erase_if(clients_, [](auto& client) { return !client->socket.isOpen(); });
}

void UpdateServer::serve(Client& client) {
    Io state = client.socket.receive(client.request);
    if (state == Io::closed || state == Io::error || client.request.size() > mostRequest)
        return client.socket.close();
    if (!client.answered && client.request.find("\r\n\r\n") != std::string::npos) {
        client.answered = true;
        size_t start = client.request.find(' ') + 1;
        std::string path = decoded(client.request.substr(start, client.request.find(' ', start) - start));
        if (path.starts_with(root)) path.erase(0, root.size());
        if (requests.size() == mostKept) requests.erase(requests.begin());
        requests.push_back(path);
        auto other = reply ? reply(path) : std::nullopt;
        client.reply = other ? *other : answer(path);
    }
    if (client.reply.empty()) return;
    size_t most = bytesAFrame ? bytesAFrame : client.reply.size(), sent = 0;
    state = client.socket.send(std::string_view(client.reply).substr(0, most), sent);
    client.reply.erase(0, sent);
    if (client.reply.empty() || state == Io::closed || state == Io::error) client.socket.close();
}

std::string UpdateServer::answer(const std::string& path) const {
    auto content = files_.read("@data://" + path);
    std::string status = content ? "200 OK" : "404 Not Found";
    std::string body = content ? *content : "";
    return fmt::format("HTTP/1.1 {}\r\nContent-Length: {}\r\nConnection: close\r\n\r\n", status,
                       body.size()) +
           body;
}

} // namespace server
