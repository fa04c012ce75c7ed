#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "host/Event.h"
#include "host/Own.h"
#include "host/Record.h"
#include "host/RtAgent.h"
#include "session/BuildConfig.h"
#include "session/Connection.h"

// The one session with the game server: reaches it through the gate, keeps the connection alive, and after a
// drop connects again and resumes where the player was.
class Session {
public:
    explicit Session(const BuildConfig& config);
    ~Session();

    bool isOnlogin = false; // the player is signed in on the current connection
    Record linkName;        // what the server calls it; nothing when it gives no names

    Event<int> onDisconnect; // 2: the connection was lost, 3: the client is closing it
    Event<> onLogined;       // signed in again after a drop
    Event<> onConnResumed;   // right after it

    // Every message of the server that answers no request; pick by its `cmd`.
    [[nodiscard]] Listener addServerRequestListener(std::function<void(const Record& message)> listener);

    void selectServer(int index); // from 1
    int getServerCount() const { return static_cast<int>(servers_.size()); }

    // Calls back once: now when there is a connection, else as soon as one answers. Tries every 5 seconds.
    void getConnection(std::function<void(Connection&)> callback);
    void closeConnection();
    // Starts the heartbeat: a ping every 10 seconds, and after a drop the next connection.
    void ping();

    // Keeps the id with which a dropped session goes on, and marks the player as signed in.
    void signedIn(std::string sid);
    bool canResume() const { return !sid_.empty(); }
    void resume(std::function<void(const Record& err, const Record& reply)> callback);

    using Version = std::array<int64_t, 4>; // major, minor, patch, build
    Version getClientVersion() const { return {0, 1, revision_, 100}; }
    Version getPoolVersion() const { return {0, 1, 0, 100}; }
    void getServerVersion(std::function<void(const Record& err, const Record& version)> callback);

    RtAgent& rtAgent() { return agent_; } // no change of screen ends it

private:
    struct Link;

    void reconnect();
    void enter(Link& link, const Record& gateMessage);
    void established(Link& link);
    void dropped();
    void received(const std::string& cmd, const Record& message);
    void resumeAfterDrop();

    RtAgent agent_;
    const std::vector<BuildConfig::Server> servers_;
    const int64_t revision_;
    int selected_ = 1;

    Event<const Record&> evRequest_;
    std::vector<std::function<void(Connection&)>> waiting_;
    std::shared_ptr<Link> link_;               // the connection in use
    std::vector<std::shared_ptr<Link>> tried_; // on their way: the first to answer is taken
    std::string sid_;
    Record heard_; // the last message of those that the server tells again if they are lost
    Timer retry_, heartbeat_;
    int attempts_ = 0;
    bool disconnected_ = false, reconnectAllowed_ = true;
};
