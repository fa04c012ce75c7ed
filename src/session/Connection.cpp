#include "session/Connection.h"

#include <utility>

#include "host/App.h"
#include "host/Loop.h"
#include "host/print.h"
#include "session/BuildConfig.h"

// Players' names and talk are for the developer's eyes alone.
static void log(const char* way, const Record& message) {
    auto* config = App::current().find<BuildConfig>();
    if (config && config->debugcfg.developer) print("{}{}\n", way, logText(message));
}

Connection::Connection(RtAgent& owner, const std::string& host, uint16_t port, Handler handler,
                       std::function<void(const std::string&)> done)
    : agent_(owner, "connection"), handler_(std::move(handler)), done_(std::move(done)) {
    socket_.open(host, port);
    agent_.everyFrame([this](double, double) { frame(); });
}

Connection::~Connection() {
    close();
}

void Connection::frame() {
    if (!connected_) connect();
    if (connected_ && !closed_) read();
    if (connected_ && !closed_) write();
}

void Connection::connect() {
    Io state = socket_.connected();
    if (state == Io::wouldBlock) return;
    connected_ = state == Io::ok;
    std::string error = connected_ ? "" : socket_.error().empty() ? "Connect error!" : socket_.error();
    if (!connected_) close();
    if (auto done = std::exchange(done_, {})) done(error);
}

void Connection::read() {
    std::string chunk;
    Io state = socket_.receive(chunk, FrameReader::mostBytes);
    if (state == Io::wouldBlock) return;
    if (state != Io::ok) {
        print("Socket read error: {}\n", state == Io::closed ? "closed" : socket_.error());
        close();
        return;
    }
    if (broken_) return;
    reader_.push(chunk);
    Record message;
    std::string error;
    while (!closed_ && reader_.next(message, error)) {
        if (error.empty()) error = handle(message);
        if (error.empty()) continue;
        broken_ = true;
        print("Protocol error: {}\n", error);
        if (handler_.onProtocolError) handler_.onProtocolError(error);
        return;
    }
}

std::string Connection::handle(const Record& message) {
    log("【Recv】", message);
    if (!message.has("cmd")) return "Missing command.";
    std::string cmd = message["cmd"].text();
    if (cmd != "response") {
        guarded(the<Loop>(), cmd.c_str(), [&] {
            if (handler_.onRequest) handler_.onRequest(cmd, message);
        });
        return "";
    }
    int request = message["seqid"].integer();
    if (request == 0) return "Response with invalid reqid.";
    answer(request, message);
    return "";
}

void Connection::answer(int request, const Record& reply) {
    auto waiting = requests_.extract(request);
    if (!waiting) {
        print("Invalid request id.{}\n", request);
        return;
    }
    guarded(the<Loop>(), "reply", [&] {
        if (waiting.mapped()) waiting.mapped()(reply);
    });
}

int Connection::sendRequest(Reply callback, const std::string& cmd, Record args) {
    int request = ++lastRequest_;
    requests_[request] = std::move(callback);
    args.set("cmd", cmd);
    args.set("seqid", request);
    log("Send:", args);
    outgoing_ += packFrame(args);
    return request;
}

void Connection::cancel(int request) {
    if (auto waiting = requests_.find(request); waiting != requests_.end()) waiting->second = nullptr;
}

void Connection::cancelAllRequest() {
    static const Record disconnected = Record::table({{"err", "disconnected"}});
    for (auto& [request, callback] : std::exchange(requests_, {}))
        guarded(the<Loop>(), "reply", [&callback = callback] {
            if (callback) callback(disconnected);
        });
}

void Connection::write() {
    if (outgoing_.empty()) return;
    size_t sent = 0;
    Io state = socket_.send(outgoing_, sent);
    outgoing_.erase(0, sent);
    if (state == Io::ok || state == Io::wouldBlock) return;
    print("Socket write error: {}\n", socket_.error());
    close();
}

void Connection::close() {
    if (closed_) return;
    closed_ = true;
    if (connected_ && handler_.onDisconnect)
        guarded(the<Loop>(), "onDisconnect", [this] { handler_.onDisconnect(); });
    agent_.remove();
    socket_.close();
}
