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

void Player::gainExp(double amount) {
    const Record& needs = server.readTemplate("data.templateData.global.numeric.roleExp");
    int lv = record["lv"].integer(1);
    double exp = get("exp") + amount;
    for (double need = needs[lv].number(); need > 0 && exp >= need; need = needs[lv].number()) {
        exp -= need;
        ++lv;
    }
    record.set("lv", lv);
    record.set("exp", exp);
}

void Player::push(const std::string& cmd, Record fields) {
    fields.set("cmd", cmd);
    if (brain)
        brain(fields);
    else if (Link* link = server.linkOf(*this))
        link->push(std::move(fields));
}

void Player::tell(const std::string& cmd, Record fields) {
    if (online()) return push(cmd, std::move(fields));
    fields.set("cmd", cmd);
    waiting_.push_back(std::move(fields));
}

void Player::hearWaiting() {
    for (Record& message : std::exchange(waiting_, {})) {
        const std::string cmd = message["cmd"].text();
        push(cmd, std::move(message));
    }
}

bool Player::online() const {
    return brain || server.linkOf(*this) != nullptr;
}

void Player::did(const std::string& deed, const Record& facts) {
    server.evDeed(*this, deed, facts);
}

} // namespace server
