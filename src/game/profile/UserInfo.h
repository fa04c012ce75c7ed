#pragma once

#include <string>
#include <vector>

#include "host/Event.h"
#include "session/rings.h"
#include "shell/GameNet.h"

// The signed-in player: `the<UserInfo>()`. Filled after the sign-in, then kept up to date by whoever spends
// and earns. What the server hasn't said yet reads as its default.
class UserInfo : public GameNet {
public:
    // Callbacks get the error first and then the reply's `data`.

    void getInfo(Answer callback = {});
    void setNickname(const std::string& name, Answer callback = {});
    void resetNickname(const std::string& name, Answer callback = {});
    void setHeadID(const std::string& headID); // at once, whatever the server says; fires nothing
    void getTodayBuyTimes(Answer callback = {});
    void setInitialTalkPack(const std::string& talkPackID, Answer callback = {});
    void setInitialCue(const std::string& cueID, Answer callback = {});
    void setCurCue(const std::string& cueID, Answer callback = {});        // called back with the whole reply
    void setGAFirstList(const std::string& eventID, Answer callback = {}); // at once
    void getStatInfo(Answer callback = {});
    void getTitleRole(Answer callback = {});
    void getDailyReward(Answer callback = {});
    void getSignInInfo(Answer callback = {});
    void getSignInGameResult(Record args, Answer callback = {});

    struct BaseInfo {
        std::string nickname, head;
        int lv = 1;
        double exp = 0, upgradeExp = 0;
        bool vipLv = false;
        double vipExp = 0, gem = 0, chip = 0, ticket = 0;
    };
    BaseInfo getBaseInfo() const;
    std::string getNickname() const { return profile_["nickname"].text(); }
    // The player still has the name that came with the account: the first one of their own is free.
    bool isUnnamed() const { return profile_.has("isNamed") && !profile_["isNamed"].flag(); }
    std::string getHeadID() const { return profile_["head"].text(); }
    int getLv() const { return profile_["lv"].integer(1); }
    double getExp() const { return amount("exp"); }
    double getUpgradeExp() const; // what this level needs; 0 at the last
    bool getVipState() const { return profile_["vipLv"].flag(); }
    double getVipDay() const { return profile_["vipDay"].number(60); }
    int getFreeVideoTimes() const { return profile_["vipInfo"]["masterTimes"].integer(); }
    double getGem() const { return amount("gem"); }
    double getChip() const { return amount("chip"); }
    double getTicket() const { return amount("ticket"); }
    double getPiece() const { return amount("piece"); }
    int getBuyChipTimes() const { return profile_["todayBuyChipTimes"].integer(); }
    int getBuyTicketTimes() const { return profile_["todayBuyTicketTimes"].integer(); }
    std::vector<std::string> getOwnedTalkPacks() const;
    bool checkHavedTalkPack(const std::string& talkPackID) const;
    std::string getCurCue() const { return profile_["current_cue"].text(); } // empty before role creation
    std::string getCurRing() const { return profile_["ring"].text(rings::none); }
    const Record& getFinishGuides() const { return profile_["guide"]; } // guide id to true
    bool getIsGuideEnd(const std::string& guideID) const { return profile_["guide"][guideID].flag(); }
    bool getIsGAFirst(const std::string& eventID) const { return profile_["GAList"][eventID].flag(); }

    // What follows changes this copy only; the server learns of it by the request that caused it.
    void setGem(double n) { change("gem", n, evGem); }
    void setChip(double n) { change("chip", n, evChip); }
    void setTicket(double n) { change("ticket", n, evTicket); }
    void setPiece(double n) { change("piece", n, evPiece); }
    void addGem(double n) { setGem(getGem() + n); }
    void addChip(double n) { setChip(getChip() + n); }
    void addTicket(double n) { setTicket(getTicket() + n); }
    void addPiece(double n) { setPiece(getPiece() + n); }
    void costChip(double n) { profile_.set("chip", getChip() - n); } // without an event
    void costPiece(double n) { profile_.set("piece", getPiece() - n); }
    bool checkChip(double n) const { return getChip() >= n; }
    bool checkPiece(double n) const { return getPiece() >= n; }
    void setVipState(bool vip);
    void setVipDay(double n) { change("vipDay", n, evVipDay); }
    void addVipDay(double n) { setVipDay(amount("vipDay") + n); }
    void setFreeVideoTimes(int n) { profile_.at("vipInfo").set("masterTimes", n); }
    void setCurRing(const std::string& ringID) { profile_.set("ring", ringID); }
    void setFinishGuides(const std::string& guideID) { profile_.at("guide").set(guideID, true); }

    // Adds the experience of a finished game and returns it; see Config_exp.
    int updateExp(int sysID, int level, const std::string& result);
    // Takes over the totals that a reply carries; other keys of it are ignored.
    void updateUserInfo(const Record& data);
    // Adds to gem, chip, ticket, piece or vipDay; nothing for any other key.
    void testAddCurrency(const std::string& key, double n);

    Event<> evInfo;                   // the server has told all of it
    Event<const std::string&> evHead; // fired by the dialog that chooses it
    Event<const std::string&> evNickname;
    Event<double> evGem, evChip, evTicket, evPiece; // the new total
    Event<int> evLv;
    Event<int, double, int> evExp; // by a finished game: level and experience before, and what it gave
    Event<const std::vector<std::string>&> evTitleName;
    Event<bool> evVipState;
    Event<double> evVipDay;
    Event<const std::string&> evChangeCue;

private:
    double amount(const char* key) const { return profile_[key].number(); }
    void change(const char* key, double n, const Event<double>& event);
    void sendNickname(const char* cmd, const std::string& name, Answer callback);

    Record profile_; // as the server sends it: each reply replaces the keys that it carries
};
