#include "shell/GameNet.h"

#include <fmt/core.h>

#include <memory>
#include <utility>

#include "host/App.h"
#include "host/Files.h"
#include "session/Session.h"

void GameNet::sendRequest(Callback callback, const std::string& cmd, Record args) {
    the<Requests>().send({std::move(callback), cmd, std::move(args)});
}

Listener GameNet::addServerRequestListener(std::function<void(const Record&)> listener) {
    return the<Session>().addServerRequestListener(std::move(listener));
}

GameNet::Callback GameNet::withData(Callback callback, std::function<void(const Record&)> apply) {
    return
        [callback = std::move(callback), apply = std::move(apply)](const Record& err, const Record& reply) {
            const Record& data = reply["data"];
            if (!err && apply) apply(data);
            if (callback) callback(err, err ? Record() : data);
        };
}

Requests::Requests() : agent_(RtAgent::root(), "requests") {
    resumed_ = the<Session>().onConnResumed.add([this] { sendQueued(); });
}

void Requests::send(Request request) {
    Session& session = the<Session>();
    if (!inBackground(request.cmd)) begin(); // also where it waits: a second tap would buy twice
    if (!session.isOnlogin) {
        queue_.push_back(std::move(request));
        fmt::print("=========================您的帐号不在线，请重新登录\n");
        return;
    }
    session.getConnection([this, request = std::move(request)](Connection& connection) {
        // The server answers what it has been asked before as it did then, so that nothing is bought twice.
        auto sent = std::make_shared<Request>(request);
        Record args = request.args;
        if (request.again) args.set("again", request.again);
        const int seqid = connection.sendRequest(
            [this, sent](const Record& reply) { answered(*sent, reply); }, request.cmd, std::move(args));
        const Record& link = the<Session>().linkName;
        if (!request.again && link) sent->again = Record::table({{"link", link}, {"seqid", seqid}});
    });
}

void Requests::answered(const Request& request, const Record& reply) {
    const Record& err = reply["err"];
    if (err.text() == "disconnected") return queue_.push_back(request); // goes on with the session
    if (!inBackground(request.cmd)) finish();
    if (err) {
        evError.dispatch(err.text());
        fmt::print("错误消息号为：{}\n", err.text());
    }
    if (request.callback) request.callback(err, reply);
}

void Requests::sendQueued() {
    for (auto& request : std::exchange(queue_, {})) send(std::move(request));
}

bool Requests::inBackground(const std::string& cmd) const {
    auto list = the<Files>().data("data.programData.general.serverCmdFilterList");
    return list && (*list)->has(cmd);
}

// One lock and one timer for all: the first answer frees the player although others may wait.
void Requests::begin() {
    evLock.dispatch(true);
    slow_.cancel();
    slow_ = agent_.wait(1, [this] {
        if (!std::exchange(connecting_, true)) evConnecting.dispatch(true);
    });
}

void Requests::finish() {
    evLock.dispatch(false);
    slow_.cancel();
    if (std::exchange(connecting_, false)) evConnecting.dispatch(false);
}
