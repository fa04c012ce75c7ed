#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "host/Own.h"
#include "host/Record.h"
#include "host/RtAgent.h"
#include "host/Socket.h"
#include "session/Frames.h"

// One connection to a server: sends requests, hands each reply to the callback that waits for it and every
// other message to a hook. Each frame it reads and handles what has come, then sends what was asked
// meanwhile.
class Connection : public Removable {
public:
    struct Handler {
        std::function<void()> onDisconnect; // once, when an established connection ends
        std::function<void(const std::string& cmd, const Record& message)> onRequest; // every server push
        std::function<void(const std::string& error)> onProtocolError; // once: nothing is read any more
    };
    using Reply = std::function<void(const Record& reply)>;

    // Connects without blocking; `done` gets an empty text once the connection stands, else the error.
    Connection(RtAgent& owner, const std::string& host, uint16_t port, Handler handler,
               std::function<void(const std::string& error)> done);
    ~Connection() override;

    int sendRequest(Reply callback, const std::string& cmd, Record args = {}); // the request's id
    void cancel(int request);                                                  // its callback is forgotten
    // Answers every waiting callback with `err` "disconnected".
    void cancelAllRequest();

    bool isConnected() const { return connected_ && !closed_; }
    void close();
    void remove() override { close(); }

private:
    void frame();
    void connect();
    void read();
    std::string handle(const Record& message); // what is wrong with it, if anything
    void answer(int request, const Record& reply);
    void write();

    RtAgent agent_;
    Socket socket_;
    Handler handler_;
    std::function<void(const std::string&)> done_;
    FrameReader reader_;
    std::map<int, Reply> requests_;
    int lastRequest_ = 0;
    std::string outgoing_;
    bool connected_ = false, closed_ = false, broken_ = false;
};
