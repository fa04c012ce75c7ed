#include "server/Player.h"

#include <algorithm>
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

int Player::vipDays() const {
    return std::max(0, record["vipEnd"].integer() - server.today());
}

void Player::addVipDays(int days) {
    record.set("vipEnd", server.today() + vipDays() + days);
}

void Player::push(const std::string& cmd, Record fields) {
    fields.set("cmd", cmd);
    if (Link* link = server.linkOf(*this)) link->push(std::move(fields));
}

bool Player::online() const {
    return server.linkOf(*this) != nullptr;
}

} // namespace server
