#include "game/match/Net_club.h"

#include <algorithm>
#include <utility>

#include "game/profile/UserInfo.h"
#include "host/App.h"
#include "session/Session.h"
#include "toolkit/core/algorithm.h"

Net_club::Net_club() : agent_(RtAgent::root(), "club requests") {
    drops_ = the<Session>().onDisconnect.add([this](int) { lose(); });
}

void Net_club::send(const std::string& cmd, Answer callback, Record args) {
    args.set("serverid", serverid_);
    sendRequest(std::move(callback), cmd, std::move(args));
}

void Net_club::show(const char* cmd, int x, int y) {
    send(cmd, {}, Record::table({{"x", x}, {"y", y}}));
}

void Net_club::seek(const char* cmd, int city, bool withVantel, Answer callback) {
    auto keep = [this, callback = std::move(callback)](const Record& err, const Record& reply) {
        if (!err) serverid_ = reply["serverid"];
        callback(err, reply);
    };
    sendRequest(keep, cmd, Record::table({{"id", city}, {"withVantel", withVantel}}));
}

void Net_club::cancelApply(int city, Answer callback) {
    sendRequest(std::move(callback), "play.cancelApply", Record::table({{"id", city}}));
}

void Net_club::talk(const std::string& talkID) {
    send("play.talk", {}, Record::table({{"talkID", talkID}}));
}

void Net_club::giveUp(Answer callback) {
    auto end = [this, callback = std::move(callback)](const Record& err, const Record& reply) {
        if (!err) finishHeartBeat();
        callback(err, reply);
    };
    send("play.give_up", end);
}

void Net_club::reapply(int city, Answer callback) {
    send("play.reapply", withData(std::move(callback)), Record::table({{"id", city}}));
}

void Net_club::getClubTask(int city, Answer callback) {
    sendRequest(withData(std::move(callback)), "task.clubTask", Record::table({{"clubId", city}}));
}

void Net_club::getTaskReward(int city, const std::string& taskID, Answer callback) {
    auto keep = [](const Record&) { the<UserInfo>().getInfo(); };
    sendRequest(withData(std::move(callback), keep), "task.rewardClubTask",
                Record::table({{"clubId", city}, {"taskId", taskID}}));
}

void Net_club::resetClubTask(int city, Answer callback) {
    sendRequest(withData(std::move(callback)), "task.resetClubTask", Record::table({{"clubId", city}}));
}

std::vector<double> Net_club::getClubCountOL() const {
    std::vector<double> counts;
    for (int city = 1; city <= 7; ++city) counts.push_back(std::floor(randomf(3000, 4001)) / city);
    return counts;
}

void Net_club::startHeartBeat() {
    constexpr double every = 3;
    beat_.cancel();
    ++round_;
    unanswered_ = 0;
    isLost_ = false;
    beat_ = agent_.interval(every, [this] { beat(); });
}

// One beat unanswered: the connection is lost.
void Net_club::beat() {
    if (unanswered_ > 0) lose();
    ++unanswered_;
    auto answered = [this, round = round_](const Record&, const Record&) {
        if (round == round_) unanswered_ = std::max(0, unanswered_ - 1);
    };
    sendRequest(answered, "play.pvpping");
}

// It is back when the question that follows is answered.
void Net_club::lose() {
    if (!beat_.active() || std::exchange(isLost_, true)) return;
    onDisconnect();
    auto back = [this, round = round_](const Record&, const Record&) {
        if (round != round_ || !beat_.active()) return;
        isLost_ = false;
        unanswered_ = 0;
        onLogined();
    };
    sendRequest(back, "play.pvpping");
}
