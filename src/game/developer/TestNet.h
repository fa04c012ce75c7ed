#pragma once

#include <string>

#include "shell/GameNet.h"

// The requests of the GM panel: each sends one command, with the panel's arguments or a payload of its own,
// and changes nothing in the client. Callbacks get the error first and then the whole reply, but where it is
// said.
class TestNet : public GameNet {
public:
    void TestBuyEquip(const Record& args, Answer done);          // equipID
    void startGame(const Record& args, Answer done);             // levelID; called back with the data
    void finishGame(const std::string& levelID, Answer done);    // with nine shots of a normal level
    void seqFinishGame(const std::string& levelID, Answer done); // with the one of a special level
    void testCurrentCues(const Record& args, Answer done) { send("famous.testCurrentCues", args, done); }
    void getFamousLevelProgress(Answer done); // called back with the error alone
    void getStateInfo(Answer done);
    void recharge(const Record& id, Answer done) { send("recharge.recharge", {{"rechargeID", id}}, done); }
    void exchange(const Record& id, Answer done) { send("recharge.exchange", {{"rechargeID", id}}, done); }
    void buyShopID(const Record& id, Answer done) { send("shop.buyShopID", {{"shopId", id}}, done); }
    void hotSaleShopID(Answer done) { send("shop.hotSaleShopID", done); }
    void timeLimitShopID(Answer done) { send("shop.timeLimitShopList", done); }
    void buyLife(Answer done) { send("famous.buyLife", done); }
    void answerQuestion(const Record& args, Answer done) { send("famous.answerQuestion", args, done); }
    void introReward(const Record& id, Answer done) { send("famous.introReward", {{"levelID", id}}, done); }
    void finishGuide(const Record& id, Answer done) { send("guide.finishGuide", {{"guideId", id}}, done); }
    void mainTask(Answer done) { send("task.mainTask", done); }
    void mainTaskReward(const Record& id, Answer done) {
        send("task.mainTaskReward", {{"taskID", id}}, done);
    }
    // Applies for a ladder match with what the first reply says; waits for no match.
    void getLadderInfo(Answer done);
    void testLadderInfo(const Record& args, Answer done) { send("ladder.testLadderInfo", args, done); }
    void getladderRanks(Answer done) { send("ladder.getladderRanks", done); }
    void clubTask(const Record& args, Answer done) { send("task.clubTask", args, done); }
    void testSetPraise(const Record& praises, Answer done) {
        send("role.testSetPraise", {{"args", praises}}, done);
    }
    void getRole(Answer done) { send("role.getRole", done); }
    void getPraise(Answer done) { send("role.getPraise", done); }
    void testNewMail(const Record& args, Answer done) { send("mail.testNewMail", args, done); }
    void rewardMail(const Record& args, Answer done) { send("mail.rewardMail", args, done); }
    void ladderMasterRank(Answer done) { send("ladder.ladderMasterRank", done); }
    void getLadderMonthReward(Answer done) { send("ladder.getLadderMonthReward", done); }
    void testInquiryUser(const Record& args, Answer done) { send("admin.testInquiryUser", args, done); }
    void resetNickName(const Record& args, Answer done) { send("userProfile.resetNickName", args, done); }
    void testEquips(Answer done); // two of every part above the first quality
    void testMaster(Answer done); // three stars in every level of the master road
    void auth(Answer done);       // a store's sign-in, with the login value of the build configuration
    void testSendSmsVerifyCode(const Record& phoneNumber, Answer done) {
        send("test.testSendSmsVerifyCode", {{"phoneNumber", phoneNumber}}, done);
    }
    void testVerifySmsVerifyCode(const Record& phoneNumber, const Record& code, Answer done) {
        send("test.testVerifySmsVerifyCode", {{"phoneNumber", phoneNumber}, {"code", code}}, done);
    }
    void testCurrency(Answer done) { send("shop.testCurrency", done); }
    void testUid(Answer done) { send("user.testUid", done); }
    void applyFriend(const Record& args, Answer done) { send("friend.applyFriend", args, done); }
    void agreeFriend(const Record& args, Answer done) { send("friend.agreeFriend", args, done); }
    void sendAllJPush(const Record& args, Answer done) { send("adminJPush.sendAllJPush", args, done); }
    void getCheckinInfo(Answer done) { send("userProfile.getCheckinInfo", done); }
    void getCheckinResult(const Record& args, Answer done) {
        send("userProfile.getCheckinResult", args, done);
    }

    Record TestInfo; // the progress that getFamousLevelProgress has brought

private:
    using Fields = std::vector<std::pair<std::string, Record>>;
    void send(const char* cmd, const Record& args, Answer done) { sendRequest(std::move(done), cmd, args); }
    void send(const char* cmd, const Fields& fields, Answer done) { send(cmd, Record::table(fields), done); }
    void send(const char* cmd, Answer done) { send(cmd, Record::table(), done); }
    void finish(const std::string& levelID, const Record& shots, Answer done);
};

// Prints a reply for the developer, without its secrets.
void printReply(const Record& reply, int maxLevel);
