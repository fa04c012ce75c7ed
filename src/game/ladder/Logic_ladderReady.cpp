#include "game/ladder/Logic_ladderReady.h"

#include "game/friends/Net_friend.h"
#include "game/ladder/Net_ladder.h"
#include "game/profile/UserInfo.h"
#include "game/reward/Config_reward.h"
#include "host/App.h"
#include "session/analysismanager.h"
#include "session/refusals.h"

namespace {

constexpr double matchedTime = 2; // for a look at the opponent

using analysismanager::log;

} // namespace

Logic_ladderReady::Logic_ladderReady(RtAgent& logic) : ScreenModule(logic) {
    scene_->titleLogic->setTitleInfo(the<UserInfo>().getBaseInfo());
    scene_->setDesc(Config_ladder::getLadderDesc());
    listen();
    getRecord();
    log("ladder_enterReadyUI");
    analysismanager::onScreen("screen_ladder");
    the<Net_friend>().setMyFriendStatus("ladderReady");
}

void Logic_ladderReady::listen() {
    listeners_ += scene_->evBackToMain.add([this] {
        if (state_ < State::matching) leaveFor("main");
    });
    listeners_ += scene_->evCancel.add([] { the<Net_ladder>().cancelApply(); });
    listeners_ += scene_->startWidget->evStart.add([this] {
        if (state_ == State::ready)
            startMatchEnemy();
        else if (state_ == State::entering) // something was refused
            getRecord();
    });
    listeners_ += scene_->startWidget->evInfo.add([this] { scene_->infoOrDescShow(true); });
    listeners_ += scene_->startWidget->evBack.add([this] { scene_->infoOrDescShow(false); });
}

// It is there, unless the game began on a bad line.
void Logic_ladderReady::getRecord() {
    auto enter = [this] {
        updateLaderRank([this] {
            initInfo();
            ladderMonthReward();
        });
    };
    if (the<Net_ladder>().known()) {
        scene_->setSurface(the<Net_ladder>().getBaseInfo()); // as it was last, meanwhile
        return enter();
    }
    the<Net_ladder>().getLadderInfo(rtAgent.guard([enter](const Record& err, const Record&) {
        if (!err) enter();
    }));
}

void Logic_ladderReady::updateLaderRank(std::function<void()> done) {
    the<Net_ladder>().getLadderRank(rtAgent.guard([done = std::move(done)](const Record& err, const Record&) {
        if (err) return printError("====================获取天梯等级信息失败：", err);
        done();
    }));
}

void Logic_ladderReady::initInfo() {
    LadderInfo me = the<Net_ladder>().getBaseInfo();
    me.name = the<UserInfo>().getNickname(); // which may be newer than the record
    scene_->setSurface(me);
    scene_->eMatchWidget->setDefaultSurface();
    the<Net_ladder>().getLadderCountOL([this](int count) { scene_->startWidget->setClubCountOL(count); });
}

// Nobody starts before the last week is settled. The game may have ended before its box was opened: the
// holdings that came with this start have what was in it.
void Logic_ladderReady::ladderMonthReward() {
    the<Net_ladder>().getLadderMonthReward(rtAgent.guard([this](const Record& err, const Record&) {
        state_ = State::ready;
        const Record unopened = the<Net_ladder>().getUnopened();
        // Mostly, there is nothing to settle.
        if (unopened.empty()) return printError("====================获取天梯月奖励失败：", err);
        settlement_ = own<Dialog_ladderReward>(
            rtAgent,
            Dialog_ladderReward::Settlement{LadderInfo(unopened["before"]), the<Net_ladder>().getBaseInfo(),
                                            Config_reward::getRewardList(unopened["reward"]), err.flag()},
            [this] { updateLaderRank([this] { initInfo(); }); });
    }));
}

void Logic_ladderReady::startMatchEnemy() {
    log("ladder_startBtnClick");
    state_ = State::matching;
    scene_->toMatching();
    scene_->eMatchWidget->matchStart();
    const Net_ladder& ladder = the<Net_ladder>();
    Record args = Record::table({{"lv", ladder.getLV()},
                                 {"winRate", ladder.getWinRate()},
                                 {"starNum", ladder.getOwnedStarNum()},
                                 {"nickname", the<UserInfo>().getNickname()}});
    if (ladder.getRank()) args.set("rank", *ladder.getRank());
    the<Net_ladder>().apply(args, rtAgent.guard([this](const Record& err, const Record& matchData) {
        if (!err) return matched(matchData);
        printError("==============天梯匹配失败：", err);
        cancelMatchEnemy();
        if (err.integer() == refusals::settleFirst) ladderMonthReward(); // it ended under the open screen
    }));
}

void Logic_ladderReady::cancelMatchEnemy() {
    state_ = State::ready;
    scene_->toReady();
    scene_->eMatchWidget->matchOver();
}

void Logic_ladderReady::matched(const Record& matchData) {
    log("ladder_matchSuc");
    state_ = State::matched;
    const Record& enemy = matchData["enemy"];
    scene_->hideCancelBt();
    scene_->eMatchWidget->matchSuc(LadderInfo(enemy["ladder"], enemy["nickname"].text()));
    scene_->matchChipsStart();
    rtAgent.wait(matchedTime, [this, matchData] { leaveFor("generalLoading", {"ladderGame", matchData}); });
}
