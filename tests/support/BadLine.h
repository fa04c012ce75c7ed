#pragma once

#include <algorithm>
#include <deque>
#include <memory>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "server/GameServer.h"

// The way between a phone and the game server: what is sent comes late, or not for a while, and a connection
// ends for the phone while the server still believes in it and goes on talking into it. The phone finds the
// server behind `gatePort()`.
class BadLine {
public:
    explicit BadLine(server::GameServer& server) : server_(server), agent_(server.agent(), "bad line") {
        agent_.everyFrame([this](double, double) { frame(); });
    }

    uint16_t gatePort() const { return gate_.port(); }
    double late = 0; // the most seconds that anything takes on its way
    void fallSilent(double seconds) { silentUntil_ = agent_.time() + seconds; }
    // The server hears of it when its system gives up, or when the player comes back.
    void cut() {
        constexpr double belief = 20;
        for (auto& way : ways_)
            if (way->phone.isOpen()) {
                way->phone.close();
                way->deadUntil = agent_.time() + belief;
            }
    }

private:
    struct Flow {
        std::deque<std::pair<double, std::string>> pieces; // when they are due
        bool isOver = false;
    };
    struct Way {
        Socket phone, server;
        Flow up, down;
        double deadUntil = 0;
    };

    void frame() {
        Socket phone;
        const std::string here =
            packFrame(Record::table({{"cmd", "gate"}, {"host", "127.0.0.1"}, {"port", game_.port()}}));
        for (size_t sent = 0; gate_.accept(phone);) phone.send(here, sent);
        while (game_.accept(phone)) {
            ways_.push_back(std::make_unique<Way>());
            ways_.back()->phone = std::move(phone);
            ways_.back()->server.open("127.0.0.1", server_.gamePort());
        }
        for (auto& way : ways_) {
            if (way->deadUntil > 0) {
                std::string lost;
                const Io state = way->server.receive(lost);
                if (state == Io::closed || state == Io::error || agent_.time() > way->deadUntil)
                    way->server.close();
                continue;
            }
            carry(way->phone, way->up, way->server);
            carry(way->server, way->down, way->phone);
        }
        std::erase_if(ways_, [](auto& way) { return !way->phone.isOpen() && !way->server.isOpen(); });
    }

    void carry(Socket& from, Flow& flow, Socket& to) {
        const double now = agent_.time();
        std::string bytes;
        const Io state = from.receive(bytes);
        if (state == Io::ok) {
            const double due = now + std::uniform_real_distribution<>(0, late)(random_);
            flow.pieces.emplace_back(flow.pieces.empty() ? due : std::max(due, flow.pieces.back().first),
                                     std::move(bytes));
        }
        flow.isOver |= state == Io::closed || state == Io::error;
        if (now < silentUntil_) return;
        while (!flow.pieces.empty() && flow.pieces.front().first <= now) {
            size_t sent = 0;
            std::string& piece = flow.pieces.front().second;
            if (to.send(piece, sent) != Io::ok) break;
            piece.erase(0, sent);
            if (piece.empty()) flow.pieces.pop_front();
        }
        if (flow.isOver && flow.pieces.empty()) to.close();
    }

    server::GameServer& server_;
    RtAgent agent_;
    ServerSocket gate_{0}, game_{0};
    std::vector<std::unique_ptr<Way>> ways_;
    std::mt19937 random_{3};
    double silentUntil_ = 0;
};
