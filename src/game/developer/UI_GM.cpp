/*
 * Builds the GM panel's table of buttons and puts it on a stage or takes it off again. An entry
 * joins a coloured label to a closure that sends requests with fixed arguments through netTest or
 * netFamous, and to a callback that prints when the answer comes. entries() runs once, while the
 * panel is being constructed, and the closures point back into the panel, so the two nets must be
 * declared before entries_ and the panel must stay where it is. tryshow() lays the entries out by
 * their index, so the order of the table is the order on the screen.
 */
#include "game/developer/UI_GM.h"

#include "host/App.h"
#include "host/print.h"
#include "session/praise.h"
#include "shell/GameDirector.h"
#include "toolkit/core/algorithm.h"

namespace {

// Two more each way than the 160 by 40 buttons of tryshow(), which leaves a narrow gap between
// neighbours.
constexpr double columnWidth = 162, rowHeight = 42;
constexpr size_t rows = 15;

constexpr const char *red = "|cffff0000", *magenta = "|cffff00ff", *sea = "|cff00ff0f", *green = "|cff00ff00";

// What is said once the answer is there: a line that names the entry, and the reply.
GameNet::Answer tell(std::string banner, int depth = 0) {
    // The error isn't used: the banner says only that an answer has come. With a depth of 0 the
    // reply isn't printed at all; a larger one is passed on as the number of levels to print.
    return [banner = std::move(banner), depth](const Record&, const Record& reply) {
        print("{}\n", banner);
        if (depth > 0) printReply(reply, depth);
    };
}

// The same, the reply first.
GameNet::Answer tellAfter(const std::string& name, int depth) {
    // An empty name leaves out the closing banner, so that only the reply appears.
    return [name, depth](const Record&, const Record& reply) {
        printReply(reply, depth);
        if (!name.empty()) print("============{}===========\n", name);
    };
}

// Gives the same frame that tellAfter() prints, so the banners of both kinds of entry look alike.
std::string line(const std::string& name) {
    return "============" + name + "===========";
}

// Puts an equipment ID together from its digits: quality 3 and slot 4 give 30000000 + 500000 +
// 4000 + 1 = 30504001. The conversion to int cuts off the fraction, so the quality is 1 to 5 and
// the slot 1 to 6 as long as randomf() stays below its upper bound. The fixed IDs in entries()
// have the same form: 10501001 is quality 1, slot 1.
int anyPart() {
    const int quality = int(randomf(1, 6)), slot = int(randomf(1, 7));
    return quality * 10000000 + 500000 + slot * 1000 + 1;
}

// Walks the shared list of praise types, so a type added there is set here too.
Record everyPraise(int value) {
    Record praises = Record::table();
    for (const char* name : praiseTypes) praises.set(name, value);
    return praises;
}

} // namespace

std::vector<UI_GM::Entry> UI_GM::entries() {
    using Fields = std::vector<std::pair<std::string, Record>>;
    auto with = [](Fields fields) { return Record::table(std::move(fields)); };
    // The closures run long after entries() has returned. Capturing this reference by reference is
    // still valid, because it leads to the member netTest and not to a local; true locals such as
    // with, level and paid have to be captured by copy.
    TestNet& net = netTest;
    // Calling box() sends nothing; it returns the closure that will. Numbers 1 to 4 become the box
    // IDs 11001001 to 11001004.
    auto box = [this, with](int number) {
        return [=, this] {
            netFamous.openFamousBox(with({{"boxID", 11001000 + number}}),
                                    tell("================UI_GM==========领取宝箱====================", 2));
        };
    };
    const std::string level = "10901001", special = "10901004", paid = line("充值信息");
    auto buyPart = [&net, with](int id) {
        net.TestBuyEquip(with({{"equipID", id}}), tell(line("购买装备")));
    };
    auto changeCue = [&net, with](int times, int cue) {
        net.testCurrentCues(with({{"times", times}, {"currentCueId", cue}}), tell(line("添加换杆")));
    };

    return {
        {red, "---一球成名---", {}},
        {magenta, "购买装备", [=] { buyPart(anyPart()); }},
        {magenta, "测试购买装备", [=] { buyPart(10501001); }},
        {green, "领取宝箱1", box(1)},
        {green, "领取宝箱2", box(2)},
        {green, "领取宝箱3", box(3)},
        {green, "领取宝箱4", box(4)},
        {sea, "购买装备", [=] { buyPart(30501001); }},
        {sea, "一球成名游戏开始",
         [=, &net] {
             net.startGame(with({{"levelID", level}}), tell(line("一球成名游戏开始")));
         }},
        {sea, "一球成名游戏结束", [=, &net] { net.finishGame(level, tell(line("一球成名游戏结束"))); }},
        {sea, "一球成名特殊关卡",
         [=, &net] {
             net.startGame(with({{"levelID", special}}), tell(std::string(42, '=')));
         }},
        {sea, "一球成名特殊结束", [=, &net] { net.seqFinishGame(special, tell(line("一球成名特殊结束"))); }},
        {sea, "一球成名添加换杆",
         [=] {
             // One tap sends two requests. The second doesn't wait for the answer to the first,
             // and each has its own callback, so the banner can appear twice.
             changeCue(4, 10401003);
             changeCue(6, 10401001);
         }},
        {sea, "获取用户统计信息", [&net] { net.getStateInfo([](auto&, auto&) {}); }},
        {green, "充值", [=, &net] { net.recharge(16302001, tell(paid, 3)); }},
        {green, "买票", [=, &net] { net.exchange(16304001, tell(paid, 3)); }},
        {green, "筹码", [=, &net] { net.exchange(16303001, tell(paid, 3)); }},
        {green, "购买商品月卡", [=, &net] { net.buyShopID(16201001, tell(paid, 3)); }},
        {green, "购买商品语音包", [&net] { net.buyShopID(16202002, tell(line("购买商品语音包"), 5)); }},
        {green, "获取热销列表", [&net] { net.hotSaleShopID(tell(line("获取热销列表"), 5)); }},
        {green, "获取限时列表", [&net] { net.timeLimitShopID(tell(line("获取限时列表"), 5)); }},
        {green, "购买技能", [&net] { net.buyShopID(16203001, tell(line("购买技能"), 5)); }},
        {green, "小知识", [&net] { net.introReward(10901001, tell(line("小知识"), 5)); }},
        {green, "购买16205001", [&net] { net.buyShopID(16205001, tell(line("购买16205001"), 5)); }},
        {green, "购买命", [&net] { net.buyLife(tell(line("购买命"), 5)); }},
        {green, "回答问题",
         [=, &net] {
             net.answerQuestion(with({{"cityID", "10101001"},
                                      {"levelID", special},
                                      {"questionID", "18001001"},
                                      {"answer", 2}}),
                                tell(line("回答问题"), 5));
         }},
        {green, "引导", [&net] { net.finishGuide(16601001, tell(line("引导"), 5)); }},
        {green, "获取主线任务", [&net] { net.mainTask(tell(line("获取主线任务"), 5)); }},
        {green, "获取主线任务奖励",
         [&net] { net.mainTaskReward("11608001", tell(line("获取主线任务奖励"), 5)); }},
        {green, "天梯配对方法", [&net] { net.getLadderInfo(tell(line("天梯配对方法"))); }},
        {green, "修改天梯配对等级信息",
         [=, &net] {
             net.testLadderInfo(with({{"lv", 0}, {"star", 1}, {"starNum", 61}}),
                                tell(line("修改天梯配对等级信息")));
         }},
        {green, "获取天梯排行榜", [&net] { net.getladderRanks(tell(line("获取天梯排行榜"))); }},
        {green, "获取当前俱乐城市",
         [=, &net] {
             net.clubTask(with({{"clubId", 1}}), tellAfter("获取当前俱乐城市", 5));
         }},
        {green, "设置各个称赞值",
         [&net] { net.testSetPraise(everyPraise(4), tellAfter("设置各个称赞值", 5)); }},
        {green, "获取角色称号", [&net] { net.getRole(tellAfter("获取角色称号", 5)); }},
        {green, "获取各个称赞值", [&net] { net.getPraise(tellAfter("获取各个称赞值", 5)); }},
        {green, "添加邮件",
         [=, &net] {
             net.testNewMail(with({{"id", "11401005"}, {"type", "clubTaskReward"}}), tellAfter("", 5));
         }},
        {green, "领取邮件奖励",
         [=, &net] {
             net.rewardMail(with({{"id", 4}}), tellAfter("领取邮件奖励", 5));
         }},
        {green, "获取天梯排名", [&net] { net.ladderMasterRank(tellAfter("获取天梯排名", 5)); }},
        {green, "天梯月度奖励领取", [&net] { net.getLadderMonthReward(tellAfter("天梯月度奖励领取", 5)); }},
        {green, "GM后台测试",
         [=, &net] {
             net.testInquiryUser(with({{"nickname", "31"}}), tellAfter("GM后台测试", 5));
         }},
        {green, "GM重置nickname",
         [=, &net] {
             net.resetNickName(with({{"nickname", "367224"}}), tellAfter("重置nickname", 5));
         }},
        {green, "GM添加装备信息", [&net] { net.testEquips(tellAfter("添加装备信息", 5)); }},
        {green, "GM开启大师之路所有关卡", [&net] { net.testMaster(tellAfter("开启大师之路所有关卡", 5)); }},
        {green, "GM测试UCLogin", [&net] { net.auth(tellAfter("测试UCLogin", 5)); }},
        {green, "GM添加筹码和宝石和碎片有惊喜",
         [&net] { net.testCurrency(tellAfter("添加筹码和宝石和碎片", 5)); }},
        {green, "GM添加好友",
         [=, &net] {
             net.applyFriend(with({{"nickname", "010"}}), tellAfter("添加好友", 5));
         }},
        {green, "GM确认添加好友",
         [=, &net] {
             net.agreeFriend(with({{"uid", "57c6ab9107f3a3e414073930"}}), tellAfter("确认添加好友", 5));
         }},
        {green, "GMJPush消息推送",
         [=, &net] {
             net.sendAllJPush(with({{"title", "Kestova"}, {"messages", "1111132xc"}, {"time", 5}}),
                              tellAfter("JPush消息推送", 5));
         }},
        {green, "GM获取签到信息", [&net] { net.getCheckinInfo(tellAfter("获取签到信息", 5)); }},
        {green, "GM获取签到奖励",
         [=, &net] {
             net.getCheckinResult(with({{"stars", 3}}), tellAfter("获取签到奖励", 5));
         }},
        {red, "关闭面板", {}},
    };
}

// After a refresh the layers of the game get touches first.
UI_GM::UI_GM() {
    // The stage is dropped and not rebuilt, so the panel stays away until tryshow() is called
    // again. The entries are kept.
    listeners_ += the<GameDirector>().evRefreshed.add([this] { existList.reset(); });
}

// A tap runs its entry and takes the panel away at once; the answer comes without it.
void UI_GM::tryshow() {
    // Whether the stage exists is the only record of the panel being shown, which makes this one
    // method both open and close it.
    if (existList) return existList.reset();
    existList = own<ButtonStage>("UI_GM", Point{0, 38});
    for (size_t i = 0; i < entries_.size(); ++i) {
        // Fills a column from top to bottom before starting the next. Entry 0 goes to (82, -20);
        // entry 16 is in the second column, second row: 162 * 2 - 80 = 244 and 42 * 1 - 20 = 22.
        const Point place{columnWidth * double(i / rows + 1) - 80, rowHeight * double(i % rows) - 20};
        // The index is enough to find the entry later: entries_ is const, so its order can't
        // change, and it is declared before existList, so it outlives the buttons.
        existList->add(place, {{160, 40}, 0.2, 18}, entries_[i].colour + entries_[i].text, [this, i] {
            // Headings have an empty callback, and calling an empty std::function would throw. A
            // tap on one just closes the panel, which is all that the last entry needs.
            if (auto& action = entries_[i].callback) action();
            // With the stage still there, this call takes the closing branch. It comes last
            // because it lets go of the stage that holds this closure.
            tryshow();
        });
    }
}
