#include "game/club/Logic_clubGame.h"

#include "game/friends/Net_friend.h"
#include "game/guide/Net_guide.h"
#include "session/analysismanager.h"

namespace {

constexpr const char* firstMatch = "17203001"; // the lesson that a club match ends

void log(const char* event, const Record& value = 0) {
    analysismanager::logEvent(event, Record::table({{"param", ""}, {"value", value}}));
}

} // namespace

Logic_clubGame::Logic_clubGame(RtAgent& logic, const ModuleArgs& args)
    : MatchGame(logic, args.at(1)), club_(Config_club::getClubData(args.at(0).text())) {
    scene_->resultLogic->addClubResult();
    begin("俱乐部");
    the<Net_friend>().setMyFriendStatus("clubGame", {club_.name});
    listeners_ += scene_->evRight.add([this] { replay(); });
    listeners_ += scene_->menuLogic->evBtLeft.add([] { log("club_machClickHi"); });
    listeners_ +=
        scene_->menuLogic->talkWidget->evTalk.add([](const std::string& talkID, const std::string& pack) {
            analysismanager::logEvent("club_talkBtnClick", Record::table({{"param", pack + "_" + talkID}}));
        });
    listeners_ += table_->evReplay.add([this](bool another) { opponentWants(another); });
    listeners_ += table_->evQuit.add([this](bool) {
        scene_->setResultRightBtn(false);
        panel().enemyInfo->showReplayTips(false);
    });
    if (table_->isAI())
        analysismanager::logEvent("club_machAISuc",
                                  Record::table({{"param", club_.id}, {"value", enemy()["lv"]}}));
}

Logic_userInfoChangeTips::Outcome Logic_clubGame::outcome(const std::string& result) const {
    constexpr int clubs = 2;
    return {clubs, city(), result};
}

void Logic_clubGame::bookLoss(std::function<void()> done) {
    scene_->changeTipsLogic->check(outcome("lose"));
    done();
}

void Logic_clubGame::settle(const std::string& result) {
    const bool won = result == "win";
    if (won) log("club_battleSuc");
    const UserInfo& user = the<UserInfo>();
    panel().playerInfo->initInfo(user.getHeadID(), user.getNickname(), user.getVipState());
    panel().enemyInfo->initInfo(enemy()["head"].text(), enemy()["nickname"].text(), isEnemyVip());
    scene_->resultLogic->setClubBtnIcon();
    if (!user.getIsGuideEnd(firstMatch))
        the<Net_guide>().finishGameGuide(firstMatch, [](const Record& err, const Record&) {
            if (!err) the<UserInfo>().setFinishGuides(firstMatch);
        });

    ClubOutcome outcome;
    outcome.isWin = result;
    outcome.gameChips[won ? 0 : 1] = 2 * club_.admission;
    outcome.praiseNums = report_.praiseLevelList;
    claimPraise(club_.id, [this, outcome, won](std::array<double, 2> chips) mutable {
        constexpr double vipShare = 1.5;
        if (isEnemyVip()) chips[1] *= vipShare;
        outcome.praisechips = chips;
        const double own = chips[0] + outcome.gameChips[0];
        if (won && table_->isAI()) log("club_battleAISuc", own);
        // At once: whoever leaves early loses none.
        the<UserInfo>().testAddCurrency("chip", own);
        whenRead([this, outcome] { showResult(outcome); });
    });
}

void Logic_clubGame::showResult(const ClubOutcome& shown) {
    scene_->changeTipsLogic->show(outcome(shown.isWin), rtAgent.guard([this, shown] {
        if (table_->isAI()) {
            scene_->setResultRightBtn(false);
            panel().enemyInfo->showReplayTips(false);
        }
        scene_->resultLogic->clubResult(shown);
        log("club_onePraiseResult", shown.praisechips[0] + shown.gameChips[0]);
    }));
}

void Logic_clubGame::replay() {
    if (isReplay_) return;
    isReplay_ = true;
    panel().playerInfo->showReplayTips(true);
    scene_->setResultRightBtn(false);
    table_->clubNet().reapply(city(), rtAgent.guard([this](const Record& err, const Record& match) {
        if (err) return;
        the<UserInfo>().testAddCurrency("chip", -club_.admission);
        leaveFor("generalLoading", {"clubGame", club_.id, match});
    }));
}

void Logic_clubGame::opponentWants(bool another) {
    constexpr double patience = 3;
    scene_->setResultRightBtn(another && !isReplay_);
    panel().enemyInfo->showReplayTips(another);
    if (!another && isReplay_) leaving_ = rtAgent.wait(patience, [this] { leave(); });
}

void Logic_clubGame::leave() {
    leaveFor("generalLoading", {"clubReady"});
}
