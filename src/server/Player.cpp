#include "server/Player.h"

#include <utility>

#include "server/GameServer.h"

namespace server {

Player::Player(GameServer& owner, std::string id, Record stored)
    : uid(std::move(id)), record(std::move(stored)), server(owner), agent(owner.agent(), "player " + uid) {}

bool Player::spend(const std::string& name, double amount) {
    if (get(name) < amount) return false;
    gain(name, -amount);
    return true;
}

void Player::push(const std::string& cmd, Record fields) {
    fields.set("cmd", cmd);
    if (Link* link = server.linkOf(*this)) link->push(std::move(fields));
}

bool Player::online() const {
    return server.linkOf(*this) != nullptr;
}

} // namespace server
