#include <chrono>
#include <random>
#include <string>

#include "server/Commands.h"
#include "server/GameServer.h"

namespace server {

namespace {

constexpr int notOwned = 130101, nicknameTaken = 310201, nicknameEmpty = 310204;
constexpr double vipGems = 60;

// What the client keeps of its player. Nothing else of the record leaves the server.
constexpr const char* profileKeys[] = {"lv",
                                       "exp",
                                       "nickname",
                                       "head",
                                       "vipLv",
                                       "vipDay",
                                       "vipExp",
                                       "vipInfo",
                                       "gem",
                                       "chip",
                                       "ticket",
                                       "piece",
                                       "todayBuyChipTimes",
                                       "todayBuyTicketTimes",
                                       "ownedSkills",
                                       "talkPacks",
                                       "coin",
                                       "GAList",
                                       "guide",
                                       "ring",
                                       "current_cue"};

int today() {
    using namespace std::chrono;
    return static_cast<int>(floor<days>(system_clock::now()).time_since_epoch().count());
}

// A player who has been through the tutorial and has something to spend.
void newcomer(Record& player) {
    auto start = [&](const char* key, Record value) {
        if (!player.has(key)) player.set(key, std::move(value));
    };
    start("lv", 5);
    start("exp", 0);
    start("nickname", "球友" + std::to_string(1000 + std::random_device()() % 9000));
    start("head", "16108001");
    start("vipLv", false);
    start("vipDay", 0);
    start("gem", 1000);
    start("chip", 50000);
    start("ticket", 20);
    start("piece", 500);
    start("talkPacks", Record::list({"10301001"}));
    start("guide", Record::table({{"17001001", true}, {"17102005", true}}));
    start("current_cue", "10401001");
    start("ring", "12599001");
}

Record getInfo(Player& player, const Record&) {
    Record info;
    for (const char* key : profileKeys) info.set(key, player.record[key]);
    return info;
}

Record setNickname(Player& player, const Record& args) {
    const std::string name = args["nickname"].text();
    if (name.empty()) return refuse(nicknameEmpty);
    const Player* holder = player.server.findBy("nickname", name);
    if (holder && holder != &player) return refuse(nicknameTaken);
    player.record.set("nickname", name);
    return data(Record::table({{"nickname", name}}));
}

bool owns(const Player& player, const std::string& cueID) {
    for (const Record& cue : player.record["ownedCues"].items())
        if (cue["id"].text() == cueID) return true;
    return false;
}

Record setCurrentCue(Player& player, const Record& args) {
    if (!owns(player, args["currentCue"].text())) return refuse(notOwned);
    player.record.set("current_cue", args["currentCue"]);
    return {};
}

Record getStatInfo(Player& player, const Record&) {
    Record info;
    for (const char* key : {"attr", "times", "win", "lose", "perfect"})
        info.set(key, player.record["stat"].has(key) ? player.record["stat"][key] : Record(0));
    return data(info);
}

// A VIP takes their gems once a day.
Record dailyRewards(Player& player, const Record&) {
    if (player.get("vipDay") > 0 && player.get("rewardedDay") != today()) {
        player.record.set("rewardedDay", today());
        player.gain("gem", vipGems);
        player.gain("vipDay", -1);
        player.record.set("vipLv", player.get("vipDay") > 0);
    }
    return data(Record::table());
}

} // namespace

void addProfileRows(Commands& commands) {
    commands.newcomer(newcomer);
    commands.add("user.getInfo", getInfo);
    commands.add("userProfile.setNickname", setNickname);
    commands.add("userProfile.resetNickName", setNickname);
    commands.add("userProfile.setHeadIcon", [](Player& player, const Record& args) {
        player.record.set("head", args["commodityCode"].text());
        return Record();
    });
    commands.add("userProfile.getTodayBuyTimes", [](Player& player, const Record&) {
        return data(Record::table({{"todayBuyChipTimes", player.get("todayBuyChipTimes")},
                                   {"todayBuyTicketTimes", player.get("todayBuyTicketTimes")}}));
    });
    commands.add("userProfile.setInitialTalkPack", [](Player& player, const Record& args) {
        player.record.set("talkPacks", Record::list({args["talkPackID"].text()}));
        return data(player.record["talkPacks"]);
    });
    commands.add("userProfile.setCurrentCue", setCurrentCue);
    commands.add("userProfile.setGAMessage", [](Player& player, const Record& args) {
        player.record.at("GAList").set(args["GAId"].text(), true);
        return Record();
    });
    commands.add("userProfile.getStatInfo", getStatInfo);
    commands.add("userProfile.getTitleRole", [](Player&, const Record&) {
        return data(Record::list({"19101001", "19102001", "19103001", "19001001"}));
    });
    commands.add("userProfile.dailyRewards", dailyRewards);
}

} // namespace server
