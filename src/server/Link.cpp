#include "server/Link.h"

#include <fmt/core.h>

#include <utility>

#include "host/App.h"
#include "host/Loop.h"
#include "server/GameServer.h"

namespace server {

Link::Link(GameServer& owner, Socket socket)
    : server(owner), agent_(owner.agent(), "link"), socket_(std::move(socket)) {}

void Link::frame() {
    read();
    if (isOpen()) write();
}

void Link::read() {
    std::string chunk;
    Io state = socket_.receive(chunk, FrameReader::mostBytes);
    if (state == Io::wouldBlock) return;
    if (state != Io::ok) return close();
    reader_.push(chunk);
    Record request;
    std::string error;
    while (isOpen() && reader_.next(request, error)) {
        if (!error.empty()) {
            fmt::print(stderr, "a client broke the protocol: {}\n", error);
            return close();
        }
        handle(request);
    }
}

void Link::handle(const Record& request) {
    std::string cmd = request["cmd"].text();
    if (server.received.size() == server.mostReceived) server.received.erase(server.received.begin());
    server.received.push_back(request);
    auto& faults = server.faults;
    if (faults.silent.count(cmd)) return;

    handling_ = true;
    Record reply = Record::table({{"err", "server error"}});
    guarded(the<Loop>(), cmd.c_str(), [&] { reply = answer(cmd, request); });
    handling_ = false;
    reply.set("cmd", "response");
    reply.set("seqid", request["seqid"]);

    auto respond = [this, reply, pushes = std::exchange(held_, {})] {
        send(reply);
        for (auto& message : pushes) send(message);
    };
    auto delay = faults.delay.find(cmd);
    if (delay == faults.delay.end())
        respond();
    else
        agent_.wait(delay->second, respond);
}

Record Link::answer(const std::string& cmd, const Record& request) {
    if (auto err = server.faults.err.find(cmd); err != server.faults.err.end())
        return Record::table({{"err", err->second}});
    if (auto* handler = server.commands.findOpen(cmd)) return (*handler)(*this, request);
    if (!player) return Record::table({{"err", "not signed in"}});
    if (auto* handler = server.commands.find(cmd)) return (*handler)(*player, request);
    fmt::print(stderr, "unknown command {}\n", cmd);
    return Record::table({{"err", "unknown command"}});
}

void Link::push(Record message) {
    if (handling_)
        held_.push_back(std::move(message));
    else
        send(message);
}

void Link::write() {
    size_t most = server.faults.bytesAFrame ? server.faults.bytesAFrame : outgoing_.size();
    size_t sent = 0;
    if (!outgoing_.empty()) {
        Io state = socket_.send(std::string_view(outgoing_).substr(0, most), sent);
        if (state == Io::closed || state == Io::error) return close();
        outgoing_.erase(0, sent);
    }
    if (closing_ && outgoing_.empty()) close();
}

} // namespace server
