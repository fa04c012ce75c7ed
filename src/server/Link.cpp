#include "server/Link.h"

#include <algorithm>
#include <ctime>
#include <memory>
#include <optional>
#include <utility>

#include "host/App.h"
#include "host/Loop.h"
#include "host/print.h"
#include "server/GameServer.h"
#include "server/news.h"

namespace server {

namespace {
// Bytes that a client hasn't taken yet: with so many it isn't heard, with so many more it is dropped.
constexpr size_t muchUnsent = 1 << 20, tooMuchUnsent = 8 << 20;
// The report of the longest level of the fame challenge has 25 KB.
constexpr size_t longestRequest = 1 << 16;

double secondsOfWork() {
    timespec time{};
    ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}
} // namespace

Link::Link(GameServer& owner, Socket socket, int64_t name)
    : server(owner),
      number(name),
      agent_(owner.agent(), "link"),
      socket_(std::move(socket)),
      reader_(longestRequest) {}

void Link::frame(double& work) {
    read(work);
    if (isOpen()) write();
}

void Link::frameOfGate() {
    std::string ignored;
    receive(ignored);
    if (isOpen()) write();
}

// False when nothing has come.
bool Link::receive(std::string& bytes) {
    const Io state = socket_.receive(bytes, longestRequest);
    if (state != Io::ok && state != Io::wouldBlock) close();
    return state == Io::ok;
}

void Link::read(double& work) {
    // Whoever is still signing in isn't heard, but may hang up.
    std::string chunk;
    if ((!handleAll(work) && !signingIn_) || !receive(chunk)) return;
    reader_.push(chunk);
    if (signingIn_ && reader_.size() > longestRequest) return close();
    handleAll(work);
}

// False when some requests have to wait: who asks a lot, doesn't read the answers or is still signing in
// holds up nobody else.
bool Link::handleAll(double& work) {
    constexpr double share = 0.1, atOnce = 0.05; // of the server's time, and in seconds
    Record request;
    std::string error;
    while (work > 0 && restsUntil_ < server.now() + atOnce / share && !signingIn_ &&
           outgoing_.size() < muchUnsent) {
        const double began = secondsOfWork();
        if (!isOpen() || !reader_.next(request, error)) return isOpen();
        if (!error.empty()) {
            print(stderr, "a client broke the protocol: {}\n", error);
            close();
        } else {
            handle(request);
        }
        const double done = secondsOfWork() - began;
        work -= done;
        restsUntil_ = std::max(restsUntil_, server.now()) + done / share;
    }
    return false;
}

void Link::handle(const Record& request) {
    const std::string cmd = request["cmd"].text();
    if (server.mostReceived > 0) {
        if (server.received.size() == server.mostReceived) server.received.erase(server.received.begin());
        server.received.push_back(request);
    }
    if (server.faults.silent.count(cmd)) return;
    if (player && server.beginDay(*player)) tellNews(*player); // before an answer that is of the new day

    // Pushes of the handler follow a reply that it gives at once. One that it gives later may come while
    // another request is handled.
    auto atOnce = std::make_shared<std::optional<Record>>();
    handling_ = true;
    const double seqid = request["seqid"].number();
    ask(request, agent_.guard([this, cmd, seqid, reply = std::weak_ptr(atOnce)](const Record& answer) {
        if (auto open = reply.lock())
            *open = answer;
        else
            respond(cmd, seqid, answer, {});
    }));
    handling_ = false;
    const std::optional<Record> reply = std::move(*std::exchange(atOnce, {}));
    auto pushes = std::exchange(held_, {});
    if (reply)
        respond(cmd, seqid, *reply, std::move(pushes));
    else
        for (auto& message : pushes) send(message);
}

void Link::respond(const std::string& cmd, double seqid, Record reply, std::vector<Record> pushes) {
    if (server.faults.plain) reply = server.faults.plain(cmd, reply);
    reply.set("cmd", "response");
    reply.set("seqid", seqid);
    auto sendAll = [this, reply = std::move(reply), pushes = std::move(pushes)] {
        send(reply);
        for (auto& message : pushes) send(message);
    };
    auto delay = server.faults.delay.find(cmd);
    if (delay == server.faults.delay.end())
        sendAll();
    else
        agent_.wait(delay->second, sendAll);
}

void Link::ask(const Record& request, const std::function<void(const Record&)>& respond) {
    const std::string cmd = request["cmd"].text();
    if (auto* handler = server.commands.findOpen(cmd)) {
        if (auto err = server.faults.err.find(cmd); err != server.faults.err.end())
            return respond(Record::table({{"err", err->second}}));
        signingIn_ = true;
        auto answer = agent_.guard([this, respond](const Record& reply) {
            signingIn_ = false;
            respond(reply);
        });
        bool isDone = false;
        guarded(the<Loop>(), cmd.c_str(), [&] {
            (*handler)(*this, request, answer);
            isDone = true;
        });
        if (!isDone) answer(Record::table({{"err", "server error"}}));
        return;
    }
    if (!player) return respond(Record::table({{"err", "not signed in"}}));

    // A request that its client sends again has the answer of the first time, even one that is still to come.
    const Record& again = request["again"];
    auto keyOf = [](double link, const Record& request) {
        return numberText(link) + " " + numberText(request["seqid"].number());
    };
    const std::string key = again ? keyOf(again["link"].number(), again) : keyOf(double(number), request);
    for (auto& asked : player->asked) {
        if (!again || asked->key != key) continue;
        if (asked->reply) {
            respond(*asked->reply);
            return tellNews(*player); // the client takes what it was paid for off the news that it has
        }
        asked->answer = respond;
        return;
    }
    constexpr size_t most = 50;
    if (player->asked.size() == most) player->asked.pop_front();
    auto asked = player->asked.emplace_back(std::make_shared<Player::Asked>(Player::Asked{key, {}, respond}));
    server.ask(*player, cmd, request, [cmd, asked, who = player, before = player->record](Record reply) {
        // What has changed the player must not happen again after another start of the server. A match ends
        // with it, though, and whoever was led to one seeks anew.
        if (who->record != before && !cmd.starts_with("play.")) who->keepAnswer(asked->key, reply);
        asked->reply = std::move(reply);
        asked->answer(*asked->reply);
    });
}

void Link::push(Record message) {
    if (server.faults.plain) message = server.faults.plain(message["cmd"].text(), message);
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
    if (outgoing_.size() > tooMuchUnsent) close(); // what others push to it
    if (closing_ && outgoing_.empty()) close();
}

} // namespace server
