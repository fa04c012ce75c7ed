#pragma once

#include <functional>
#include <map>
#include <sstream>
#include <string>

#include "host/Record.h"

// A game server that says only what every one says: `server->faults.plain = plainServer::only`.
namespace plainServer {

// The fields of its replies and pushes, each behind the place where it stands. `*` is every entry, and `#`
// marks an id that is a number.
inline const char* const fields = R"(
conn.resume uid
cue.getOwnedCues data.ownedCues.*: id lv exp quality equips
equip.getOwnedEquips data: ownedEquips
famous.answerQuestion data: life
famous.finishGame result comboShot comboNum life reward.*: REWARD
famous.getLevelProgress data.famousLevelProgress: FAMOUS data.famousLevelProgress.cities.*.levelProgress.*:
    score
famous.introReward data: type num
famous.reset data.famousLevelProgress: FAMOUS data.famousLevelProgress.cities.*.levelProgress.*: score
famous.restartGame data.mapData: my_map mapId data: TOTALS
famous.startGame data.mapData: my_map mapId
friend.agreeFriend data: FRIEND data.status: PLACE
friend.getApplyList data.*: FRIEND data.*.status: PLACE
friend.getFriendInfo data: head nickname lv exp vipLv titleRole data.info: STAT data.masterRing.*: ringID
    time
friend.getLastPvpPlayer data: nickname
friend.getList data.*: FRIEND data.*.status: PLACE
guide.finishGuide data: TOTALS
guide.guideTitleRole data: titleRole
ladder.getLadderInfo data: nickname data.ladder: LADDER
ladder.getLadderMonthReward data.ladder: LADDER data.reward.*: REWARD
ladder.ladderMasterRank data: rank
mail.getMailList data.mailList.*: #id title desc time mailIcon del data.mailList.*.reward.*: REWARD
mail.rewardMail data.reward.*: REWARD
master.buyMasterVideo data: times TOTALS
master.getLevelProgress data.masterLevelProgress.*.*: star score perfect data.masterRing.*: ringID time
    data: masterRingCanReceive
master.getOwnedMasterVideo data: ownedMasterVideo
master.passLevel data: star score perfect masterRingCanReceive data.masterRing.*: ringID time data.reward.*:
    REWARD
master.receiveRing data.ring: ringID time
ping ok
play.apply MATCH enemy: ENEMY enemy.info: STAT enemy.masterRing.*: ringID time enemy.ladder: LADDER
play.applyLadder MATCH enemy: ENEMY enemy.info: STAT enemy.masterRing.*: ringID time enemy.ladder: LADDER
play.guideApply MATCH enemy: ENEMY enemy.info: STAT enemy.masterRing.*: ringID time enemy.ladder: LADDER
play.reapply data: MATCH data.enemy: ENEMY data.enemy.info: STAT data.enemy.masterRing.*: ringID time
    data.enemy.ladder: LADDER
play.reline map mapFlag player color isFreeBall rx ry tx ty playingTime
praise.clubPraiseReward data: chipNum
praise.guideClubPraiseReward data: chipNum
recharge.exchange data: criMultiRateValue TOTALS
recharge.recharge data: TOTALS
reward.getFamousBoxProgress data
reward.openFamousBox data: lastCity data.reward.*: REWARD
service.serverStartRemainTime data: isServerStart serviceStartTime
shop.buyLife data: life TOTALS
shop.buyShopID data: ownedEquips TOTALS
shop.hotSaleShopID data
shop.resetTimeLimitShopList data.list.*: id times data: refreshTimes
shop.timeLimitShopList data.list.*: id times data: refreshTimes
task.clubTask data: clubTaskId num
task.dailyTask data.dailyTask.*: id num isReward data: dailyTaskPoint dailyTaskRewardNum
task.dailyTaskPointReward data.reward.*: REWARD
task.dailyTaskReward data.reward.*: REWARD
task.mainTask data.mainTask.*: id num isReward
task.mainTaskReward data.reward.*: REWARD
task.resetClubTask data: clubTaskId num TOTALS
user.getInfo lv exp nickname head vipLv vipDay vipExp gem chip ticket piece coin todayBuyChipTimes
    todayBuyTicketTimes ownedSkills talkPacks guide GAList current_cue ring vipInfo: masterTimes
user.guest uid sid
user.loginUserPass uid sid
user.register uid sid
user.relogin uid sid
userProfile.dailyRewards data
userProfile.getCheckinInfo data: times data.rewardInfo.*.*: id isReward data.gameList.*: gameId
userProfile.getCheckinResult data.*: REWARD
userProfile.getStatInfo data: STAT
userProfile.getTitleRole data
userProfile.getTodayBuyTimes data: todayBuyChipTimes todayBuyTicketTimes
version.getVersion data
friend.pushAgreeFriend data: FRIEND data.status: PLACE
friend.pushApplyFriend data: FRIEND data.status: PLACE
friend.pushChatFriend data: #uid chat
friend.pushDeleteFriend data: #uid
friend.pushStatusFriend data: #uid PLACE args
play.free_ball x y
play.hit vigor rx ry tx ty
play.looking detail id color map mapFlag
play.move_subline x y
play.playing detail id color map mapFlag
play.talk data: talkID
play.tech_ball x y
push.push head: isReadMailNum finishDailyTaskNum finishMainTaskNum
)";
inline const std::map<std::string, std::string> groups = {
    {"TOTALS",
     "gem chip ticket piece coin todayBuyChipTimes todayBuyTicketTimes ownedSkills talkPacks vipLv "
     "vipDay vipInfo"},
    {"REWARD", "itemID num id isCurrency type"},
    {"FAMOUS", "lastCity life restartTimes buyLifeTimes resetFamousGameChance introLevelRewards lastTime"},
    {"LADDER", "lv star starNum winNum loseNum totalWinNum count rank"},
    {"MATCH", "serverid map player color ring"},
    {"ENEMY", "nickname head lv exp vipLv ring current_cue isAI titleRole"},
    {"STAT", "attr times win lose perfect"},
    {"FRIEND", "#uid nickname head vipLv"},
    {"PLACE", "type number name"},
};

// By command a table that is built like its message.
inline std::map<std::string, Record> read() {
    std::map<std::string, Record> messages;
    Record *message = nullptr, *place = nullptr;
    std::function<void(std::istream&)> take = [&](std::istream& words) {
        for (std::string word; words >> word;) {
            if (auto group = groups.find(word); group != groups.end()) {
                std::istringstream more(group->second);
                take(more);
            } else if (word.back() == ':') {
                place = message;
                std::istringstream names(word.substr(0, word.size() - 1));
                for (std::string name; std::getline(names, name, '.');) place = &place->at(name);
            } else if (word[0] == '#') {
                place->set(word.substr(1), "number");
            } else {
                place->set(word, true);
            }
        }
    };
    std::istringstream lines(fields);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        if (std::string cmd; !line.empty() && line[0] != ' ' && words >> cmd)
            place = message = &messages[cmd];
        take(words);
    }
    return messages;
}

inline Record keep(const Record& from, const Record& form) {
    if (form == "number") return from.number();
    if (!form.isTable() || !from.isTable()) return from;
    Record kept = Record::table({});
    for (const Record& entry : from.items()) {
        if (form.has("*")) kept.append(keep(entry, form["*"]));
    }
    for (const Record::Field& field : from.fields()) {
        const Record& inside = form.has("*") ? form["*"] : form[field.name()];
        if (inside) kept.setKey(field.key, keep(field.value, inside));
    }
    return kept;
}

inline Record only(const std::string& cmd, const Record& message) {
    static const std::map<std::string, Record> messages = read();
    const auto form = messages.find(cmd);
    Record kept = form == messages.end() ? Record() : keep(message, form->second);
    for (int ball = 0; kept.has("map") && ball < 16; ++ball) // a potted one lies anywhere
        if (kept["mapFlag"].integer() >> ball & 1) kept.at("map").set(2 * ball + 1, 1e6);
    return kept.set("cmd", message["cmd"]).set("err", message["err"]);
}

} // namespace plainServer
