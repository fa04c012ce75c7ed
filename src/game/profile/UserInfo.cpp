#include "game/profile/UserInfo.h"

#include <algorithm>
#include <utility>

#include "game/profile/Config_exp.h"
#include "game/profile/Templates.h"
#include "session/analysismanager.h"
#include "session/experience.h"

void UserInfo::getInfo(Answer callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Record& err, const Record& reply) {
            if (!err) {
                for (auto& field : reply.fields()) profile_.setKey(field.key, field.value);
                updateUserInfo(reply); // for who shows the totals
                evInfo();
            }
            if (callback) callback(err, {});
        },
        "user.getInfo");
}

void UserInfo::setNickname(const std::string& name, Answer callback) {
    sendNickname("userProfile.setNickname", name, std::move(callback));
}

void UserInfo::resetNickname(const std::string& name, Answer callback) {
    sendNickname("userProfile.resetNickName", name, std::move(callback));
}

void UserInfo::sendNickname(const char* cmd, const std::string& name, Answer callback) {
    auto keep = [this, name](const Record&) {
        profile_.set("nickname", name).set("isNamed", true);
        evNickname.dispatch(name);
    };
    sendRequest(withData(std::move(callback), keep), cmd, Record::table({{"nickname", name}}));
}

void UserInfo::setHeadID(const std::string& headID) {
    profile_.set("head", headID);
    sendRequest({}, "userProfile.setHeadIcon", Record::table({{"commodityCode", headID}}));
}

void UserInfo::getTodayBuyTimes(Answer callback) {
    auto keep = [this](const Record& data) {
        for (const char* key : {"todayBuyChipTimes", "todayBuyTicketTimes"}) profile_.set(key, data[key]);
    };
    sendRequest(withData(std::move(callback), keep), "userProfile.getTodayBuyTimes");
}

void UserInfo::setInitialTalkPack(const std::string& talkPackID, Answer callback) {
    auto keep = [this, talkPackID](const Record&) { profile_.at("talkPacks").append(talkPackID); };
    sendRequest(withData(std::move(callback), keep), "userProfile.setInitialTalkPack",
                Record::table({{"talkPackID", talkPackID}}));
}

void UserInfo::setInitialCue(const std::string& cueID, Answer callback) {
    auto keep = [this, cueID](const Record&) { profile_.set("current_cue", cueID); };
    sendRequest(withData(std::move(callback), keep), "userProfile.setInitialCue",
                Record::table({{"cueID", cueID}}));
}

void UserInfo::setCurCue(const std::string& cueID, Answer callback) {
    sendRequest(
        [this, cueID, callback = std::move(callback)](const Record& err, const Record& reply) {
            if (!err) {
                profile_.set("current_cue", cueID);
                evChangeCue.dispatch(cueID);
            }
            if (callback) callback(err, err ? Record() : reply);
        },
        "userProfile.setCurrentCue", Record::table({{"currentCue", cueID}}));
}

void UserInfo::setGAFirstList(const std::string& eventID, Answer callback) {
    profile_.at("GAList").set(eventID, true);
    sendRequest(withData(std::move(callback)), "userProfile.setGAMessage",
                Record::table({{"GAId", eventID}}));
}

void UserInfo::getStatInfo(Answer callback) {
    sendRequest(withData(std::move(callback)), "userProfile.getStatInfo");
}

void UserInfo::getTitleRole(Answer callback) {
    auto tell = [this](const Record& data) { evTitleName.dispatch(textList(data)); };
    sendRequest(withData(std::move(callback), tell), "userProfile.getTitleRole");
}

void UserInfo::getDailyReward(Answer callback) {
    sendRequest(withData(std::move(callback)), "userProfile.dailyRewards");
}

void UserInfo::getSignInInfo(Answer callback) {
    sendRequest(withData(std::move(callback)), "userProfile.getCheckinInfo");
}

void UserInfo::getSignInGameResult(Record args, Answer callback) {
    sendRequest(withData(std::move(callback)), "userProfile.getCheckinResult", std::move(args));
}

UserInfo::BaseInfo UserInfo::getBaseInfo() const {
    return {.nickname = getNickname(),
            .head = getHeadID(),
            .lv = getLv(),
            .exp = getExp(),
            .upgradeExp = getUpgradeExp(),
            .vipLv = getVipState(),
            .vipExp = amount("vipExp"),
            .gem = getGem(),
            .chip = getChip(),
            .ticket = getTicket()};
}

double UserInfo::getUpgradeExp() const {
    return Config_exp::getUpgradeExp(getLv());
}

std::vector<std::string> UserInfo::getOwnedTalkPacks() const {
    return textList(profile_["talkPacks"]);
}

bool UserInfo::checkHavedTalkPack(const std::string& talkPackID) const {
    const std::vector<std::string> packs = getOwnedTalkPacks();
    return std::find(packs.begin(), packs.end(), talkPackID) != packs.end();
}

void UserInfo::change(const char* key, double n, const Event<double>& event) {
    profile_.set(key, n);
    event.dispatch(n);
}

void UserInfo::setVipState(bool vip) {
    profile_.set("vipLv", vip);
    evVipState.dispatch(vip);
}

int UserInfo::updateExp(int sysID, int level, const std::string& result) {
    const int reward = Config_exp::getRewardExp(sysID, level, result);
    const int before = getLv();
    const double had = getExp();
    experience::gain(profile_, reward, GameConfig::readTemplate("data.templateData.global.numeric.roleExp"));
    for (int lv = before; lv < getLv(); ++lv) analysismanager::log("role_selfLvDistribute", "", 1);
    if (getLv() != before) evLv.dispatch(getLv());
    evExp.dispatch(before, had, reward);
    return reward;
}

void UserInfo::updateUserInfo(const Record& data) {
    auto total = [&](const char* key, void (UserInfo::*set)(double)) {
        if (data.has(key)) (this->*set)(data[key].number(amount(key)));
    };
    total("gem", &UserInfo::setGem);
    total("chip", &UserInfo::setChip);
    total("ticket", &UserInfo::setTicket);
    total("piece", &UserInfo::setPiece);
    total("vipDay", &UserInfo::setVipDay);
    if (data.has("vipLv")) setVipState(data["vipLv"].flag());
    for (const char* key :
         {"coin", "todayBuyChipTimes", "todayBuyTicketTimes", "ownedSkills", "talkPacks", "vipInfo"})
        if (data.has(key)) profile_.set(key, data[key]);
}

void UserInfo::testAddCurrency(const std::string& key, double n) {
    if (key == "gem") addGem(n);
    if (key == "chip") addChip(n);
    if (key == "ticket") addTicket(n);
    if (key == "piece") addPiece(n);
    if (key == "vipDay") addVipDay(n);
}
