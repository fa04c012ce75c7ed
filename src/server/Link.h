#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "host/Record.h"
#include "host/RtAgent.h"
#include "host/Socket.h"
#include "session/Frames.h"

namespace server {

class GameServer;
class Player;

// The connection of one client to the game server.
class Link {
public:
    Link(GameServer& server, Socket socket, int64_t number);

    GameServer& server;
    const int64_t number;     // names the connection to its client
    Player* player = nullptr; // who is signed in on it

    void frame(double& work); // seconds of it that are left in this frame, for all links
    void frameOfGate();       // which obeys nobody
    void send(const Record& message) { sendRaw(packFrame(message)); }
    void sendRaw(std::string_view bytes) { outgoing_ += bytes; }
    void push(Record message);
    void closeAfterSending() { closing_ = true; }
    void close() { socket_.close(); }
    bool isOpen() const { return socket_.isOpen(); }
    RtAgent& agent() { return agent_; }

private:
    void read(double& work);
    bool receive(std::string& bytes);
    bool handleAll(double& work);
    void handle(const Record& request);
    void ask(const Record& request, const std::function<void(const Record&)>& respond);
    void respond(const std::string& cmd, double seqid, Record reply, std::vector<Record> pushes);
    void write();

    RtAgent agent_;
    Socket socket_;
    FrameReader reader_;
    std::string outgoing_;
    double restsUntil_ = 0;    // who has asked for much work
    std::vector<Record> held_; // pushes of the command being handled
    bool handling_ = false, closing_ = false, signingIn_ = false;
};

} // namespace server
