#include "server/Player.h"

#include <algorithm>
#include <utility>

#include "server/GameServer.h"
#include "session/experience.h"

namespace server {

Player::Player(GameServer& owner, std::string id, Record stored)
    : uid(std::move(id)), record(std::move(stored)), server(owner), agent(owner.agent(), "player " + uid) {
    recallAnswers();
}

void Player::recallAnswers() {
    asked.clear();
    for (const Record& answer : record["answers"].items())
        asked.push_back(std::make_shared<Asked>(Asked{answer["key"].text(), answer["reply"], {}}));
}

void Player::forgetLater() {
    constexpr double longAway = 600;
    absence_.cancel();
    absence_ = agent.wait(longAway, [this] {
        if (!online()) recallAnswers();
    });
}

void Player::keepAnswer(const std::string& key, const Record& reply) {
    constexpr size_t most = 10;
    const std::vector<Record>& kept = record["answers"].items();
    std::vector<Record> answers(kept.size() < most ? kept.begin() : kept.end() - (most - 1), kept.end());
    answers.push_back(Record::table({{"key", key}, {"reply", reply}}));
    record.set("answers", Record::list(std::move(answers)));
}

bool Player::spend(const std::string& name, double amount) {
    if (get(name) < amount) return false;
    gain(name, -amount);
    return true;
}

int Player::pay(const Record& price) {
    const std::string currency = price[1].text();
    if (currency.empty() || !(price[2].number(-1) >= 0)) return notForSale;
    if (spend(currency, price[2].number())) return 0;
    return currency == "chip" ? tooFewChips : tooFewGems;
}

Record Player::purse() const {
    Record totals;
    for (const char* currency : {"gem", "chip", "ticket", "piece"}) totals.set(currency, record[currency]);
    return totals;
}

int Player::vipDays() const {
    return std::max(0, record["vipEnd"].integer() - server.today());
}

void Player::addVipDays(int days) {
    record.set("vipEnd", server.today() + vipDays() + days);
}

void Player::tellVip(Record& profile) const {
    profile.set("vipDay", vipDays()).set("vipLv", vipDays() > 0);
    profile.set("vipInfo", Record::table({{"masterTimes", freeVideos()}}));
}

int Player::freeVideos() const {
    return vipDays() > 0 && get("freeVideoDay") != server.today() ? 1 : 0;
}

void Player::gainExp(int system, int level, bool won) {
    const Record& systems = server.readTemplate("data.templateData.global.numeric.exp");
    gainExp(experience::rewardOf(systems, system, level, won ? "win" : "lose"));
}

void Player::gainExp(double amount) {
    experience::gain(record, amount, server.readTemplate("data.templateData.global.numeric.roleExp"));
}

void Player::push(const std::string& cmd, Record fields) {
    fields.set("cmd", cmd);
    if (brain)
        brain(fields);
    else if (Link* link = server.linkOf(*this))
        link->push(std::move(fields));
}

void Player::tell(const std::string& cmd, Record fields) {
    if (brain) return push(cmd, std::move(fields));
    fields.set("cmd", cmd).set("told", server.nextNumber());
    // Of each kind the last ones wait: what comes often can't drive out how a match has ended.
    constexpr int most = 50;
    const auto isAlike = [&](const Record& message) { return message["cmd"] == fields["cmd"]; };
    if (std::ranges::count_if(waiting_, isAlike) == most)
        waiting_.erase(std::ranges::find_if(waiting_, isAlike));
    waiting_.push_back(fields);
    push(cmd, std::move(fields));
}

void Player::heard(double number) {
    std::erase_if(waiting_, [number](const Record& message) { return message["told"].number() <= number; });
}

void Player::hearWaiting() {
    if (server.faults.plain) forgetWaiting();
    for (const Record& message : waiting_) push(message["cmd"].text(), message);
}

bool Player::online() const {
    return brain || server.linkOf(*this) != nullptr;
}

bool Player::mayAgain(const std::string& deed, double pause) {
    const auto last = lastTime_.find(deed);
    if (last != lastTime_.end() && server.now() - last->second < pause) return false;
    lastTime_[deed] = server.now();
    return true;
}

void Player::did(const std::string& deed, const Record& facts) {
    server.evDeed(*this, deed, facts);
}

} // namespace server
