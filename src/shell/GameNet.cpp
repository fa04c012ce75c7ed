#include "shell/GameNet.h"

#include <memory>
#include <utility>

#include "host/App.h"
#include "host/Files.h"
#include "host/print.h"
#include "session/Session.h"

void GameNet::sendRequest(Answer callback, const std::string& cmd, Record args) {
    the<Requests>().send(std::move(callback), cmd, std::move(args));
}

Listener GameNet::addServerRequestListener(std::function<void(const Record&)> listener) {
    return the<Session>().addServerRequestListener(std::move(listener));
}

GameNet::Answer GameNet::withData(Answer callback, std::function<void(const Record&)> apply) {
    return
        [callback = std::move(callback), apply = std::move(apply)](const Record& err, const Record& reply) {
            const Record& data = reply["data"];
            if (!err && apply) apply(data);
            if (callback) callback(err, err ? Record() : data);
        };
}

void printError(const char* what, const Record& err) {
    print("{}{}\n", what, err.text());
}

Requests::Requests() : agent_(RtAgent::root(), "requests") {
    resumed_ = the<Session>().onLogined.add([this] {
        for (auto& request : std::exchange(queue_, {})) pass(request);
    });
}

void Requests::send(GameNet::Answer callback, const std::string& cmd, Record args) {
    auto request = std::make_shared<Request>(Request{std::move(callback), cmd, std::move(args)});
    if (!inBackground(cmd)) {
        request->lock = InputLock(agent_); // also where it waits: a second tap would buy twice
        request->patience = agent_.wait(1, [this] {
            if (++late_ == 1) evConnecting(true);
        });
    }
    pass(request);
}

void Requests::pass(const RequestPtr& request) {
    Session& session = the<Session>();
    if (!session.isOnlogin) {
        queue_.push_back(request);
        print("=========================您的帐号不在线，请重新登录\n");
        return;
    }
    session.getConnection([this, request](Connection& connection) {
        // The server answers what it has been asked before as it did then, so that nothing is bought twice.
        Record args = request->args;
        if (request->again) args.set("again", request->again);
        const int seqid =
            connection.sendRequest([this, request](const Record& reply) { answered(request, reply); },
                                   request->cmd, std::move(args));
        const Record& link = the<Session>().linkName;
        if (!request->again && link) request->again = Record::table({{"link", link}, {"seqid", seqid}});
    });
}

void Requests::answered(const RequestPtr& request, const Record& reply) {
    const Record& err = reply["err"];
    // What was cut off goes on with the session, but a shot only where the server knows it again: the match
    // asks whether it has counted.
    const bool isOnce = request->cmd == "play.hit" && !request->again;
    if (err.text() == "disconnected" && !isOnce) return queue_.push_back(request);
    if (request->lock) finish(*request);
    if (err) {
        evError.dispatch(err.text());
        print("错误消息号为：{}\n", err.text());
    }
    if (request->callback) request->callback(err, reply);
}

void Requests::finish(Request& request) {
    request.lock.release();
    if (request.patience.active())
        request.patience.cancel();
    else if (--late_ == 0)
        evConnecting(false);
}

bool Requests::inBackground(const std::string& cmd) const {
    auto list = the<Files>().data("data.programData.general.serverCmdFilterList");
    return list && (*list)->has(cmd);
}
