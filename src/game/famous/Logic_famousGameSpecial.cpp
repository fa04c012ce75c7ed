#include "game/famous/Logic_famousGameSpecial.h"

#include <algorithm>

#include "game/famous/Net_famousTest.h"
#include "game/famous/famousCache.h"
#include "game/profile/UserInfo.h"
#include "session/MapData.h"
#include "session/analysismanager.h"

Logic_famousGameSpecial::Logic_famousGameSpecial(RtAgent& logic, const ModuleArgs& args)
    : FamousLevel(logic, "10601002", args) {
    std::string mapID = famousCache::load(levelID_)["mapId"].text();
    if (mapID.empty()) {
        mapID = args.at(1)["mapData"]["mapId"].text();
        famousCache::save(levelID_, mapID);
    }
    const MapData& map = templateOf<MapData>(mapID);

    Widget_titleBg& title = *scene_->titleBgWidget;
    title.addRightBallHoles(0);
    title.rightBallBg->initRadTBalls(map.target);
    scene_->addFamousSTargetBg();
    scene_->resultLogic->hideTotal();
    winPanel_ = own<Widget_famousResultSpecialWin>(rtAgent, scene_->resultLogic->host());
    losePanel_ = own<Widget_famousResultSpecialLose>(rtAgent, scene_->resultLogic->host());
    winPanel_->root().hide();
    losePanel_->root().hide();

    begin(map.places);
    table_->setObjectBall(map.target);
    table_->updateAimView();
    listeners_ += table_->evHitBegin.add([this](const pool::Shot& shot) { keepTurn(shot); });
    listeners_ += table_->evHitEnd.add([this](bool, bool) { finish(); });
    listeners_ += losePanel_->evAnswer.add([this](const std::string& id, int choice) { answer(id, choice); });
    listeners_ += losePanel_->evAnswerEnd.add([this](int won) { endAnswers(won); });
    listeners_ += losePanel_->evReplay.add([this, mapID] {
        logClick("famous_specialLevelRepeat");
        const Record dealt = Record::table({{"mapData", Record::table({{"mapId", mapID}})}});
        leaveFor("famousGameSpecial", {levelID_, dealt}); // the device may have failed to keep it
    });
    if (the<UserInfo>().getVipState()) logClick("famous_enterSpecialLevelVIP");
    logClick("famous_enterSpecialLevel");
}

void Logic_famousGameSpecial::judged(const Record& verdict) {
    lives_ = {isWon(), the<Net_famousTest>().getLife(), verdict["life"].integer()};
    losePanel_->setAnswered(verdict["answers"].integer());
    if (!isWon()) return;
    famousCache::clear();
    log("famous_specialLevelSuc");
}

void Logic_famousGameSpecial::showResult() {
    scene_->resultLogic->setIcons("continue");
    if (isWon()) return showLives();
    scene_->setResultBtns(false);
    losePanel_->root().show();
    the<UserInfo>().getVipState() ? losePanel_->showVipChoice() : losePanel_->startAnswer();
}

void Logic_famousGameSpecial::showLives() {
    winPanel_->root().show();
    winPanel_->resultLife(lives_);
}

// An answer that the server refuses wins nothing, and the questions go on.
void Logic_famousGameSpecial::answer(const std::string& questionID, int choice) {
    the<Net_famousTest>().answerQuestion(
        levelID_, questionID, choice,
        rtAgent.guard([this, questionID](const Record& err, const Record& data) {
            const int won = err ? 0 : data["life"].integer();
            if (won > 0) logClick("famous_answerCorrect");
            analysismanager::log("famous_answerQustion", questionID, won > 0 ? 1 : 0);
            losePanel_->nextQuestion(won);
        }));
}

void Logic_famousGameSpecial::endAnswers(int won) {
    logClick("famous_enterAnswer");
    lives_.curLife = std::min(lives_.curLife + won, FamousScore::mostLives);
    lives_.addLife = won;
    famousCache::clear();
    the<Net_famousTest>().getInfo(rtAgent.guard([this](const Record&, const Record&) {
        scene_->setResultBtns(true);
        losePanel_->root().hide();
        showLives();
    }));
}
