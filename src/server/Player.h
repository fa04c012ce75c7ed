#pragma once

#include <string>

#include "host/Record.h"
#include "host/RtAgent.h"

namespace server {

class GameServer;

// A player as the game server knows them. Lives as long as the server, whether connected or not.
class Player {
public:
    Player(GameServer& server, std::string uid, Record stored);

    const std::string uid;
    Record record; // whatever changes in it is stored

    double get(const std::string& name) const { return record[name].number(); }
    void gain(const std::string& name, double amount) { record.set(name, get(name) + amount); }
    // False, and nothing taken, when there isn't enough.
    bool spend(const std::string& name, double amount);
    // A day as VIP ends with the day, whether the player came or not.
    int vipDays() const; // with today
    void addVipDays(int days);

    // A message that answers no request. From inside the handler of this player's own command it follows the
    // reply. A player who isn't connected misses it.
    void push(const std::string& cmd, Record fields = {});
    bool online() const;

    GameServer& server; // other players
    RtAgent agent;      // for what happens later: a match, a turn's time
};

} // namespace server
