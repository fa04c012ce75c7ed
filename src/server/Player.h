#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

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
    // The price {currency, amount} of a template: the number of a refusal, or 0. Nothing is sold without one.
    int pay(const Record& price);
    Record purse() const; // {gem, chip, ticket, piece}, for a reply
    // A newcomer chooses a cue and a voice: until both are there, a new choice replaces the last one.
    bool hasChosen() const { return record["ownedCues"].size() > 0 && record["talkPacks"].size() > 0; }
    // A day as VIP ends with the day, whether the player came or not.
    int vipDays() const; // with today
    void addVipDays(int days);
    // What the client is told of it: {vipDay, vipLv, vipInfo}.
    void tellVip(Record& profile) const;
    int freeVideos() const; // of the master road; a VIP may see one a day

    // Experience, with the levels that it leads to.
    void gainExp(double amount);
    // The same for a game of a system of the experience table, in a city or at a level of the ladder.
    void gainExp(int system, int level, bool won);

    // A message that answers no request. From inside the handler of this player's own command it follows the
    // reply. A player who isn't connected misses it.
    void push(const std::string& cmd, Record fields = {});
    // The same, but it is kept until the client is known to have it: a connection may be dead for a while
    // before anybody notices. Whoever comes back after a drop hears the rest.
    void tell(const std::string& cmd, Record fields = {});
    void heard(double number);                 // the client has all messages up to this one
    void hearWaiting();                        // back after a drop
    void forgetWaiting() { waiting_.clear(); } // back with a fresh game
    bool online() const;
    // A player of the house has no connection: it hears its pushes here, and acts through `server.ask`.
    std::function<void(const Record& push)> brain;

    // False when they have done the same less than so many seconds ago.
    bool mayAgain(const std::string& deed, double pause);
    double meetsHouseUntil = 0; // and no people: one match after the other was called off

    // What the player has done, for whoever counts it: `did("pot", facts)`.
    void did(const std::string& deed, const Record& facts = {});

    // The last requests, so that one that a dropped connection made the client repeat counts once.
    struct Asked {
        std::string key; // the link and the number of its first sending
        std::optional<Record> reply;
        std::function<void(const Record& reply)> answer; // to where it was asked last
    };
    std::deque<std::shared_ptr<Asked>> asked;
    void keepAnswer(const std::string& key, const Record& reply); // with the player's record
    void forgetLater(); // after a long absence only those are left, as after another start of the server

    GameServer& server; // other players
    RtAgent agent;      // for what happens later

private:
    void recallAnswers();

    std::vector<Record> waiting_;
    Timer absence_;
    std::map<std::string, double> lastTime_; // of what can't be done too often
};

} // namespace server
