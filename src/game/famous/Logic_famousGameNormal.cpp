#include "game/famous/Logic_famousGameNormal.h"

#include <algorithm>
#include <utility>

#include "game/cue/Net_cue.h"
#include "game/famous/Net_famousTest.h"
#include "game/profile/UserInfo.h"
#include "game/reward/Config_reward.h"

namespace {

// Chains of a single ball are none.
FamousScore::Combos combosOf(const Record& verdict) {
    auto chains = [](const Record& list) {
        std::vector<std::vector<int>> chains;
        for (const Record& chain : list.items()) {
            if (chain.size() < 2) continue;
            auto& balls = chains.emplace_back();
            for (const Record& ball : chain.items()) balls.push_back(ball.integer());
        }
        return chains;
    };
    return {chains(verdict["comboShot"]), chains(verdict["comboNum"])};
}

} // namespace

Logic_famousGameNormal::Logic_famousGameNormal(RtAgent& logic, const ModuleArgs& args)
    : FamousLevel(logic, "10601001", args),
      score_(FamousRules(GameConfig::readTemplate("data.templateData.global.numeric.famous")),
             livesOf(args)) {
    scene_->titleBgWidget->addTitleFamous();
    scene_->titleBgWidget->setLeftBtn("master");
    scene_->addFlyGoal("famous");
    panel_ = own<Widget_famousResult>(rtAgent, scene_->resultLogic->host());
    begin(mapOfServer(args.at(1)["mapData"]["my_map"]));
    praise_ = own<Logic_praise>(*table_);
    listen();
    if (the<UserInfo>().getIsGAFirst("famous_enterLevelFirst")) return;
    logClick("famous_enterLevelFirst");
    the<UserInfo>().setGAFirstList("famous_enterLevelFirst");
}

void Logic_famousGameNormal::listen() {
    listeners_ += praise_->evPraise.add(
        [this](int type, int level) { scene_->praise(type, level, the<UserInfo>().getVipState()); });
    listeners_ += table_->evHitBegin.add([this](const pool::Shot& shot) { strike(shot); });
    listeners_ += table_->evBall2Bag.add([this](int ball, int pocket, double) { potted(ball, pocket); });
    listeners_ += table_->evHitEnd.add([this](bool, bool isCleared) { rest(isCleared); });
    listeners_ += scene_->powerBarWidget->evTouchUp.add([this](int force) {
        if (force > 0) scene_->countDownLogic->cancel();
    });
    listeners_ += scene_->countDownLogic->evTimeOver.add([this] { timeOut(); });
    listeners_ += scene_->evMasterRefresh.add([this] { offerRestart(); });
    listeners_ += rules_->evClose.add([this](bool isFirst) {
        if (isFirst && !isOver()) goOn();
    });
}

void Logic_famousGameNormal::strike(const pool::Shot& shot) {
    keepTurn(shot, score_.isFreeBall);
    const Cue::Ptr cue = the<Net_cue>().getCueByID(the<UserInfo>().getCurCue());
    score_.strike(FamousCue([&](Stat stat) { return cue->stat(stat); }));
}

void Logic_famousGameNormal::potted(int ball, int pocket) {
    const FamousScore::Pot pot = score_.pot(ball);
    showScore();
    if (ball == 0) {
        tell(referee::cueBallPotted);
        return;
    }
    Widget_titleFamous& chains = *scene_->titleBgWidget->titleFamous;
    chains.cueComboAction(Widget_titleFamous::Chain::pots);
    if (pot.isNextNumber) chains.cueComboAction(Widget_titleFamous::Chain::numbers);
    const size_t next = size_t(ball + 1);
    Logic_gameBall* nextBall = next < Scene_table::ballCount ? scene_->getBalls()[next].get() : nullptr;
    chains.nextBallShow(nextBall && nextBall->getIsLive() ? nextBall : nullptr);
    if (pot.amount > 0)
        scene_->flyGoalLogic->flyGoalStart({.sPoint = Logic_gameInBag::flyGoalPos(pocket),
                                            .index = pocket,
                                            .score = int(pot.amount),
                                            .newPer = ScoreBar::progressOf(score_.total(), stage_.target)});
}

void Logic_famousGameNormal::rest(bool isCleared) {
    const int lives = score_.curLife;
    score_.rest();
    showScore();
    if (isCleared) return unlessRestarted([this] { finish(); });
    if (score_.curLife < lives) tell(referee::noPot);
    score_.isFreeBall ? takeInHand([this] { goOn(); }) : goOn();
}

void Logic_famousGameNormal::timeOut() {
    keepTurn({}, score_.isFreeBall);
    score_.timeOut();
    showScore();
    tell(referee::tooLate);
    score_.curLife == 0 ? unlessRestarted([this] { offerLife(); }) : scene_->countDownLogic->start();
}

void Logic_famousGameNormal::goOn() {
    if (score_.curLife == 0) return unlessRestarted([this] { offerLife(); });
    table_->canHitState();
    scene_->countDownLogic->start();
}

void Logic_famousGameNormal::showScore() {
    showLives(score_.curLife);
    rules_->setCurScore(score_.total());
    scene_->titleBgWidget->titleFamous->setComboAmount(score_.lgCurAmt, score_.lhCurAmt);
}

// The level stands still until the player has decided. Another question keeps its place: a tap that is meant
// for it would pay here.
void Logic_famousGameNormal::offerLife() {
    table_->notCanHitState();
    if (isAsking()) return void(due_ = [this] { offerLife(); });
    offer(questions::buyLife, the<Net_famousTest>().getBuyLifeTimes(), [this](bool yes) {
        if (yes) return buyLife();
        table_->cancelFreeBall(0);
        closeQuestion([this] { finish(); });
    });
}

void Logic_famousGameNormal::buyLife() {
    the<Net_famousTest>().buyLife(rtAgent.guard([this](const Record& err, const Record&) {
        if (err) return; // the question stays
        log("famous_hitTimesBuy");
        closeQuestion();
        score_.curLife = the<Net_famousTest>().getLife();
        scene_->titleBgWidget->leftBallBg->initLifeBalls(score_.curLife);
        goOn();
    }));
}

void Logic_famousGameNormal::offerRestart() {
    if (isOver()) return;
    logClick("famous_levelRefreshBtnClick");
    offer(questions::restart, the<Net_famousTest>().getRefreshTimes(), [this](bool yes) {
        if (yes) return restart();
        closeQuestion([this] { stay(); });
    });
}

void Logic_famousGameNormal::stay() {
    if (isRestarting_) return;
    if (auto due = std::exchange(due_, {})) due();
}

void Logic_famousGameNormal::restart() {
    isRestarting_ = true;
    the<Net_famousTest>().refresh(rtAgent.guard([this](const Record& err, const Record& start) {
        if (err) {
            isRestarting_ = false;
            return stay();
        }
        log("famous_levelRefreshUsed");
        closeQuestion([this, start] { leaveFor("famousGameNormal", {levelID_, start}); });
    }));
}

// The balls may still roll when the server has dealt others: it would judge the old shots on the new rack.
void Logic_famousGameNormal::unlessRestarted(std::function<void()> next) {
    isRestarting_ ? void(due_ = std::move(next)) : next();
}

void Logic_famousGameNormal::judged(const Record& verdict) {
    log("famous_levelSuc");
    scene_->titleBgWidget->setLeftBtnState("master", false);
    combos_ = combosOf(verdict);
    rewards_ = Config_reward::getRewardList(verdict["reward"]);
}

void Logic_famousGameNormal::showResult() {
    scene_->resultLogic->setIcons(isWon() ? "continue" : "replay");
    scene_->resultLogic->countUp(score_.total(), Widget_famousResult::countTime);
    panel_->updateData(score_);
    panel_->comboBallShow(combos_);
    isWon() ? panel_->rewardShow(std::exchange(rewards_, {})) : panel_->goalShow(stage_.target[0]);
}
