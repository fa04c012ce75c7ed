#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "game/developer/ButtonStage.h"
#include "session/BuildConfig.h"
#include "session/Connection.h"

// Tries the way to the game server apart from the game's own session: which server, whether it answers, how
// long the line holds.
namespace connTest {

// A connection of its own, by way of the gate.
class Network {
public:
    explicit Network(const BuildConfig& config);

    void selectServer(int index) { selected_ = index; } // from 1, in the order of the build configuration
    // Gets the connection, or what went wrong.
    using Connected = std::function<void(Connection* connection, const std::string& error)>;
    void asyncConnect(Connected done);
    void closeConnection();

    enum Error { none = 0, lost = 1001, slow = 1002, refused = 1003 };
    Event<Error, const std::string&> evHeartBeat; // and the network: "wifi" or "mobile"

private:
    void enter(const Record& gateMessage);
    void failed(const std::string& error);
    void beat();

    RtAgent agent_;
    const std::vector<BuildConfig::Server> servers_;
    int selected_ = 1;
    std::vector<Connected> waiting_;
    Timer heart_, patience_;
    Own<Connection> gate_, game_; // the last members: closing uses the others
};

// Each sends one command, prints the answer and calls back with it. Without a connection nothing is sent.
using Answered = std::function<void(const Record& reply)>;
void login(Network& network, Answered done = {});
void goal(Network& network, Answered done = {});
void guest(Network& network, Answered done = {});
void getSid(Network& network, Answered done = {});
void test(Network& network); // the last two

// Buttons for the servers, until one is chosen, which calls back.
class Login : public Removable {
public:
    Login(Network& network, std::function<void()> onLogin);
    void remove() override;

private:
    void show();

    Network& network_;
    std::function<void()> onLogin_;
    Own<ButtonStage> stage_;
    Listeners listeners_;
};

// What the connection does, network by network.
class UiList : public Removable {
public:
    explicit UiList(Network& network);
    void remove() override;
    void show();

private:
    std::shared_ptr<Text> cell(int number, const std::string& label, std::function<void()> tapped = {});
    void heard(Network::Error error, const std::string& network);

    Network& network_;
    Own<ButtonStage> stage_;
    struct Row {
        std::string network;
        std::shared_ptr<Text> state, count;
        int beats = 0; // of every network
    };
    std::vector<Row> rows_;
    Listeners listeners_;
};

} // namespace connTest
