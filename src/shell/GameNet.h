#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "host/Event.h"
#include "host/Record.h"
#include "host/RtAgent.h"
#include "shell/InputLock.h"

// The base of every request class. Each is a part of the App, like `the<UserInfo>()`: what a reply brings is
// stored and credited whether or not a screen still stands.
class GameNet {
public:
    // The error is the reply's `err`; nothing on success. Whoever may be gone before the answer wraps the
    // callback with its agent's guard.
    using Answer = std::function<void(const Record& err, const Record& reply)>;

    // Sends a command. The player can't touch anything until the answer is there, except for the few commands
    // that run in the background. A request that a lost connection cuts off is sent again once the session
    // goes on, and called back once.
    void sendRequest(Answer callback, const std::string& cmd, Record args = {});

    // Every push of the server; pick by its `cmd`.
    [[nodiscard]] Listener addServerRequestListener(std::function<void(const Record& message)> listener);

protected:
    // For requests whose callers get the error, or none and the reply's `data`. What `apply` does with the
    // data comes first, and happens also when the caller has gone.
    static Answer withData(Answer callback, std::function<void(const Record& data)> apply = {});
};

// For the log: what the server has refused, and its error.
void printError(const char* what, const Record& err);

// What all request classes share: the requests that wait for the session, and what the player sees meanwhile.
class Requests {
public:
    Requests();

    void send(GameNet::Answer callback, const std::string& cmd, Record args);

    // For the shell to show: the connecting dialog while an answer takes longer than a second, the tip for an
    // error.
    Event<bool> evConnecting;
    Event<const std::string&> evError;

private:
    struct Request {
        GameNet::Answer callback;
        std::string cmd;
        Record args;
        Record again{};   // the link and the number of its first sending, once it has been sent
        InputLock lock{}; // until its answer; none in the background
        Timer patience{}; // runs out after a second
    };
    using RequestPtr = std::shared_ptr<Request>;
    void pass(const RequestPtr& request);
    void answered(const RequestPtr& request, const Record& reply);
    void finish(Request& request);
    bool inBackground(const std::string& cmd) const;

    RtAgent agent_;
    int late_ = 0; // answers that take longer
    std::vector<RequestPtr> queue_;
    Listener resumed_;
};
