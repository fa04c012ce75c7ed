#include "game/famous/FamousGame.h"

#include "game/shop/Config_shop.h"
#include "shell/formula.h"

FamousGame::FamousGame(RtAgent& logic, const std::string& tableID, int lives)
    : TableGame(logic, tableID, "famous"), rules_(own<Dialog_famousReadyTips>(rtAgent)) {
    scene_->hidePool();
    scene_->setSystem("一球成名");
    scene_->titleBgWidget->addLeftBallHoles();
    scene_->titleBgWidget->leftBallBg->initLifeBalls(lives);
    listeners_ += scene_->menuLogic->evBtLeft.add([this] {
        if (!isOver()) rules_->dialogShow();
    });
}

void FamousGame::remove() {
    table_.reset();
    TableGame::remove();
}

void FamousGame::confirmExit() {
    ask(questions::leaveLevel, [this](bool yes) { closeQuestion([this, yes] { yes ? leave() : stay(); }); });
}

void FamousGame::offer(const std::string& dialogID, int times, std::function<void(bool yes)> answered) {
    Dialog_frameIcon& question = ask(dialogID, std::move(answered));
    question.setInfo(Config_shop::getFrameDialogData(dialogID));
    question.widthTimes(times);
}

void FamousGame::showLives(int lives) {
    Widget_titleBallBg& row = *scene_->titleBgWidget->leftBallBg;
    row.loseLifeBalls(row.getLives() - lives);
}

void FamousGame::takeInHand(std::function<void()> done) {
    constexpr double time = 0.5;
    const Point spot = formula::table2physics(BREAKZEROX, BREAKZEROY);
    table_->autoBall({spot.x, spot.y}, 0, time, [this, done = std::move(done)] {
        table_->notCanHitState();
        table_->freeBall(0);
        done();
    });
}
