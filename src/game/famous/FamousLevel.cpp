#include "game/famous/FamousLevel.h"

#include <utility>

#include "game/famous/Net_famousTest.h"
#include "game/friends/Net_friend.h"
#include "game/profile/UserInfo.h"
#include "session/analysismanager.h"

FamousLevel::FamousLevel(RtAgent& logic, const std::string& tableID, const ModuleArgs& args)
    : FamousGame(logic, tableID, livesOf(args)),
      levelID_(args.at(0).text()),
      stage_(Config_famous::getStageData(levelID_)) {
    rules_->setInfo(stage_);
    rules_->knowledgeWidget->setGetState(the<Net_famousTest>().checkGetCDReward(levelID_));
    listeners_ += rules_->knowledgeWidget->evTips.add([this] { log("famous_knowledgeClick"); });
    listeners_ += rules_->knowledgeWidget->evGet.add([this] { claimKnowledge(); });
    listeners_ += scene_->menuLogic->evBtLeft.add([] { logClick("famous_levelInstructionClick"); });
    for (Event<>* button : {&scene_->evLeft, &scene_->evRight})
        listeners_ += button->add([this] { leave(); });
    const int city = the<Net_famousTest>().getLevelData().curCity();
    the<Net_friend>().setMyFriendStatus("famousGame", {Config_famous::getCityData(city).name});
}

int FamousLevel::livesOf(const ModuleArgs& args) {
    return args.at(1)["life"].integer(the<Net_famousTest>().getLife());
}

void FamousLevel::begin(TableMap map) {
    table_ = own<Logic_poolGeneral>(*scene_, std::move(map));
    table_->setCue(the<UserInfo>().getCurCue());
    table_->startGame();
    scene_->showPool();
    rules_->dialogShow();
}

void FamousLevel::keepTurn(std::optional<pool::Shot> shot, bool isFreeBall) {
    famousLevel::Turn turn{the<UserInfo>().getCurCue(), shot, {}};
    if (isFreeBall) {
        const pool::Vec place = table_->physics()->getPosition(0);
        turn.cueBall = {int(place.x), int(place.y)};
    }
    turns_.push_back(std::move(turn));
}

void FamousLevel::finish() {
    the<Net_famousTest>().finishGame(levelID_, famousLevel::messageOf(turns_),
                                     rewarded([this](const Record& err, const Record& verdict) {
                                         // Refused, the player can leave, or begin again.
                                         if (!err) end(verdict);
                                     }));
}

void FamousLevel::end(const Record& verdict) {
    result_ = verdict["result"].text() == "win" ? "win" : "lose";
    rules_->dialogHide();
    clearTable();
    judged(verdict);
    // Without an answer the screen of the levels asks again.
    the<Net_famousTest>().getInfo(rtAgent.guard([this](const Record&, const Record&) {
        scene_->isAllIntervalEnd(rtAgent.guard([this] { showVerdict(); }));
    }));
}

void FamousLevel::showVerdict() {
    scene_->changeTipsLogic->show(rtAgent.guard([this] {
        constexpr int famousBall = 3; // of the result balls
        scene_->resultLogic->startBallResult(result_, famousBall);
        showResult();
    }));
}

void FamousLevel::leave() {
    tellRewards();
    leaveFor("generalLoading", {"famousReady"});
}

void FamousLevel::confirmExit() {
    isOver() ? leave() : FamousGame::confirmExit();
}

void FamousLevel::claimKnowledge() {
    the<Net_famousTest>().introReward(levelID_, rtAgent.guard([this](const Record& err, const Record&) {
        if (err) return;
        rules_->knowledgeWidget->setGetState(true);
        log("famous_knowledgeChipSuc");
    }));
}

void FamousLevel::log(const char* event) const {
    analysismanager::log(event, levelID_);
}

void FamousLevel::logClick(const char* event) {
    analysismanager::log(event);
}
