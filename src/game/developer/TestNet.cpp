#include "game/developer/TestNet.h"

#include <fmt/core.h>

#include "host/App.h"
#include "host/print.h"
#include "session/BuildConfig.h"
#include "session/Frames.h"
#include "toolkit/core/text.h"

namespace {

Record shot(int times, int cueID, int vigor, int rx, int ry, int tx, int ty) {
    return Record::table({{"type", "hit"},
                          {"args", Record::table({{"cueID", cueID},
                                                  {"vigor", vigor},
                                                  {"rx", rx},
                                                  {"ry", ry},
                                                  {"tx", tx},
                                                  {"ty", ty},
                                                  {"times", times}})}});
}

Record tbFamousData() {
    constexpr int first = 10401001, third = 10401003;
    return Record::list({shot(1, first, 29128, 65536, 0, 0, 0), shot(2, first, 23302, -61697, 22099, 0, 0),
                         shot(3, first, 19066, 65457, -3224, 0, 0), shot(4, third, 28069, 59815, 26779, 0, 0),
                         shot(5, third, 22243, 56175, -33756, 0, 0), shot(6, first, 28069, 3955, 65416, 0, 0),
                         shot(7, first, 22773, -48180, 44425, 0, 0),
                         shot(8, first, 24891, 65121, -7370, 0, 0),
                         shot(9, first, 21714, 65438, -3584, 0, 0)});
}

Record tbSeqData() {
    return Record::list({shot(1, 10401001, 47134, -65535, 0, 0, 65)});
}

} // namespace

void printReply(const Record& reply, int maxLevel) {
    printTable(withoutSecrets(reply), maxLevel);
}

void TestNet::TestBuyEquip(const Record& args, Answer done) {
    send("shop.testBuyEquip", args, [done](const Record& err, const Record& reply) {
        if (!err) printReply(reply["data"], 4);
        if (done) done(err, reply);
    });
}

void TestNet::startGame(const Record& args, Answer done) {
    print("=============startGame==============\n");
    send("famous.startGame", args, [done](const Record& err, const Record& reply) {
        print("=============一球成名开始游戏数据==============\n");
        if (!err) printReply(reply["data"], 5);
        if (done) done(err, err ? Record() : reply["data"]);
    });
}

void TestNet::finish(const std::string& levelID, const Record& shots, Answer done) {
    send("famous.finishGame", {{"hitProgress", shots}, {"levelID", levelID}},
         [done](const Record& err, const Record& reply) {
             if (!err) {
                 print("=========结算数据=========\n");
                 printReply(reply, 5);
             }
             if (done) done(err, reply);
         });
}

void TestNet::finishGame(const std::string& levelID, Answer done) {
    finish(levelID, tbFamousData(), std::move(done));
}

void TestNet::seqFinishGame(const std::string& levelID, Answer done) {
    finish(levelID, tbSeqData(), std::move(done));
}

void TestNet::getFamousLevelProgress(Answer done) {
    print("=============getLevelProgress==============\n");
    send("famous.getLevelProgress", [this, done](const Record& err, const Record& reply) {
        print("=============一球成名关卡进度==============\n");
        if (!err) {
            TestInfo = reply["data"]["famousLevelProgress"];
            printReply(reply["data"], 5);
        }
        if (done) done(err, {});
    });
}

void TestNet::getStateInfo(Answer done) {
    send("userProfile.getStatInfo", [done](const Record& err, const Record& reply) {
        if (!err) {
            print("============获取用户统计信息===========\n");
            printReply(reply, 2);
        }
        if (done) done(err, reply);
    });
}

void TestNet::getLadderInfo(Answer done) {
    if (!done) done = [](const Record&, const Record&) {};
    send("ladder.getLadderInfo", [this, done](const Record& err, const Record& reply) {
        if (err) return done(err, {});
        const Record& ladder = reply["data"]["ladder"];
        printReply(reply, 5);
        print("================getLadderInfo=================\n");
        printReply(ladder, 5);
        if (!ladder.isTable()) return done("no ladder record", {}); // nothing to apply with
        send("play.applyLadder",
             {{"lv", ladder["lv"]},
              {"winRate", ladder["winRate"]},
              {"starNum", ladder["starNum"]},
              {"nickname", reply["data"]["nickname"]}},
             done);
    });
}

void TestNet::testEquips(Answer done) {
    Record ownedEquips = Record::table();
    for (int quality = 2; quality <= 5; ++quality)
        for (int slot = 1; slot <= 6; ++slot) ownedEquips.set(fmt::format("{}05{:02}001", quality, slot), 2);
    send("equip.testEquips", {{"ownedEquips", ownedEquips}}, std::move(done));
}

void TestNet::testMaster(Answer done) {
    constexpr int cities = 7, levels = 21;
    constexpr int scores[] = {1000, 2000, 1850, 2050, 1900, 1650, 1800};
    Record levelProgress = Record::list(), rink = Record::list();
    for (int city = 1; city <= cities; ++city) {
        Record list = Record::list();
        for (int level = 0; level < levels; ++level) {
            const int shift = city >= 6 && level >= 18 ? 4 : 0; // the last three of the last two cities
            list.append(
                Record::table({{"star", 3}, {"score", scores[(level + shift) % int(std::size(scores))]}}));
        }
        levelProgress.append(std::move(list));
        rink.append(true);
    }
    send("master.testMaster", {{"levelProgress", levelProgress}, {"rink", rink}}, std::move(done));
}

void TestNet::auth(Answer done) {
    send("user.sendloginUc", {{"session", the<BuildConfig>().debugcfg.testLogin}}, std::move(done));
}
