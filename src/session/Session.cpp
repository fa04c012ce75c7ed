/*
 * Keeps one connection to the game server and brings the signed-in session back after a drop.
 * getConnection() queues callers while reconnect() starts attempts; each asks the gate, connects
 * to the server it names and pings it. The first to get a good reply becomes link_ in
 * established(), which resumes the session if there was a drop and then serves the queue. After a
 * kick no new attempt is started.
 */
#include "session/Session.h"

#include <stdexcept>
#include <utility>

#include "host/App.h"
#include "host/Host.h"
#include "host/Loop.h"
#include "host/NativeUi.h"
#include "host/print.h"
#include "session/Cache.h"
#include "session/gate.h"

namespace {
constexpr double retryTime = 5, heartbeatTime = 10;
constexpr size_t mostLinks = 3;

void confirmExit(const char* message) {
    the<NativeUi>().confirm(message, "警告", "确定", [] { the<Host>().exit(); });
}
} // namespace

// The gate tells where the game server is. Its connection stays as long as the one it led to.
struct Session::Link {
    Own<Connection> gate, game;
};

Session::Session(const BuildConfig& config)
    : agent_(RtAgent::root(), "session"), servers_(config.servers), revision_(config.revision) {}

Session::~Session() {
    // link_ is null before the old link is destroyed, so its onDisconnect handler no longer
    // recognises it and dropped() doesn't run.
    std::exchange(link_, nullptr);
} // its end is no drop

Listener Session::addServerRequestListener(std::function<void(const Record&)> listener) {
    return evRequest_.add(std::move(listener));
}

void Session::selectServer(int index) {
    if (index < 1 || index > getServerCount()) throw std::out_of_range("不存在的服务器！");
    // Takes effect with the next attempt; a link that stands is left alone.
    selected_ = index;
    print("server {}: {}\n", index, servers_[index - 1].label);
}

void Session::getConnection(std::function<void(Connection&)> callback) {
    if (link_) return callback(*link_->game);
    isOnlogin = false;
    // After a kick the callback is discarded, not queued.
    if (!reconnectAllowed_) return;
    waiting_.push_back(std::move(callback));
    // A running timer means that attempts are under way, or that one will follow when it ends.
    if (!retry_.active()) reconnect();
}

void Session::reconnect() {
    print("connecting, attempt {}\n", ++attempts_);
    // Set before the gate is asked, so an attempt that never answers is still followed by another.
    retry_ = agent_.wait(retryTime, [this] { reconnect(); });
    // Older attempts may still succeed while newer ones run. With starts at 0, 5, 10 and 15
    // seconds, the fourth pushes out the first, which has then had 15 seconds.
    if (tried_.size() == mostLinks) tried_.erase(tried_.begin());
    // The reference is to the Link itself, not to its place in the vector, so it holds when the
    // vector moves its pointers. The handlers keep only this reference, because a shared pointer
    // in them would make the link own itself.
    Link& link = *tried_.emplace_back(std::make_shared<Link>());
    link.gate = askGate(agent_, servers_.at(selected_ - 1).gate, [this, &link](const Record& message) {
        if (!link.game) enter(link, message);
    });
}

void Session::enter(Link& link, const Record& gateMessage) {
    std::string host = gateMessage["host"].text();
    int port = gateMessage["port"].integer();
    // Checked before the cast to 16 bits, which would turn 70000 into 4464. After a refusal the
    // retry timer brings the next attempt.
    if (host.empty() || port < 1 || port > 65535) {
        print("gate: no game server named\n");
        return;
    }
    Connection::Handler handler;
    handler.onDisconnect = [this, &link] {
        // Only the loss of the link in use counts as a drop; an attempt that fails is left to the
        // retry timer.
        if (&link == link_.get()) dropped();
    };
    handler.onRequest = [this](const std::string& cmd, const Record& message) { received(cmd, message); };
    // What follows in a broken stream can't be trusted. The next connection resumes the session.
    handler.onProtocolError = [&link](const std::string&) { link.game->close(); };
    link.game = own<Connection>(agent_, host, static_cast<uint16_t>(port), std::move(handler),
                                [this, &link](const std::string& error) {
                                    if (!error.empty()) return print("game server: {}\n", error);
                                    link.game->sendRequest(
                                        [this, &link](const Record& reply) {
                                            // An open connection isn't enough: the link is used
                                            // only once the server has answered the ping with ok.
                                            if (!reply["ok"]) return;
                                            linkName = reply["link"];
                                            established(link);
                                        },
                                        "ping");
                                });
}

void Session::established(Link& link) {
    retry_.cancel();
    attempts_ = 0;
    // The winner is shared into link_ before the loop ends and the other attempts are released.
    for (auto& tried : std::exchange(tried_, {}))
        if (tried.get() == &link) link_ = tried;
    // Comes before the queue, so that conn.resume is sent ahead of the waiting requests.
    if (std::exchange(disconnected_, false)) resumeAfterDrop();
    // Each callback goes through getConnection() again, because an earlier one may have lost the
    // link. It is then queued in the emptied list for the next connection.
    for (auto& callback : std::exchange(waiting_, {}))
        guarded(the<Loop>(), "getConnection", [&] { getConnection(std::move(callback)); });
}

void Session::dropped() {
    // Whatever a listener does, the next connection must come.
    guarded(the<Loop>(), "onDisconnect", [this] { onDisconnect.dispatch(2); });
    disconnected_ = true;
    isOnlogin = false;
    // link_ is already null while the requests are cancelled, so code that asks for a connection
    // from there doesn't get this one. No attempt is started here; the next getConnection() does
    // that, such as the one in the heartbeat.
    std::exchange(link_, nullptr)->game->cancelAllRequest();
}

void Session::received(const std::string& cmd, const Record& message) {
    // The latest value goes back to the server as "heard", with each heartbeat and when resuming.
    if (message.has("told")) heard_ = message["told"];
    // Whatever a listener does, being signed in elsewhere must reach the player.
    guarded(the<Loop>(), cmd.c_str(), [&] { evRequest_.dispatch(message); });
    if (cmd != "kick") return;
    // Set before the dialog, so that no new attempt starts while it is open.
    reconnectAllowed_ = false;
    retry_.cancel();
    confirmExit("您的账号已在其他地方登陆,点击确定退出游戏！");
}

void Session::signedIn(std::string sid) {
    sid_ = std::move(sid);
    isOnlogin = true;
}

void Session::resume(std::function<void(const Record&, const Record&)> callback) {
    if (!canResume()) return callback("SID为空值", {});
    getConnection([this, callback = std::move(callback)](Connection& connection) {
        connection.sendRequest(
            [this, callback](const Record& reply) {
                Record err = reply["err"];
                // A reply without a usable account folder counts as a failure, as it does in a
                // fresh sign-in.
                if (!err && Cache::accountFolder(reply["uid"]).empty()) err = 2;
                if (!err) isOnlogin = true;
                callback(err, reply);
            },
            "conn.resume", Record::table({{"sid", sid_}, {"heard", heard_}}));
    });
}

void Session::resumeAfterDrop() {
    resume([this](const Record& err, const Record&) {
        if (!err) {
            guarded(the<Loop>(), "onLogined", [this] { onLogined.dispatch(); });
            onConnResumed.dispatch();
        } else if (err.text() == "disconnected") {
            // The link was lost again while resuming. When the next one stands, established()
            // comes back here, as dropped() has set disconnected_. Until this timer ends,
            // getConnection() only queues.
            retry_ = agent_.wait(retryTime, [this] { getConnection([](Connection&) {}); });
        } else {
            print("resume: {}\n", err.text());
            confirmExit("网络超时，请重新登录游戏");
        }
    });
}

void Session::closeConnection() {
    // Stopped first, or it would connect again after the close.
    heartbeat_.cancel();
    if (!link_) return;
    onDisconnect.dispatch(3);
    // A listener may have dropped the link just now, so it is tested again. The copy keeps it
    // alive if closing it resets link_.
    if (auto link = link_) link->game->close();
}

void Session::ping() {
    // A second call keeps the running timer, so there are never two heartbeats.
    if (heartbeat_.active()) return;
    heartbeat_ = agent_.interval(heartbeatTime, [this] {
        if (link_)
            link_->game->sendRequest({}, "ping", Record::table({{"heard", heard_}}));
        else
            getConnection([](Connection&) {});
    });
}

void Session::getServerVersion(std::function<void(const Record&, const Record&)> callback) {
    // Doesn't wait: the caller gets an error at once, while the connection is started for a later
    // call.
    if (!link_) {
        getConnection([](Connection&) {});
        return callback("No connection", {});
    }
    link_->game->sendRequest(
        [callback = std::move(callback)](const Record& reply) { callback(reply["err"], reply["data"]); },
        "version.getVersion");
}
