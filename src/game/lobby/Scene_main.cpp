#include "game/lobby/Scene_main.h"

#include <algorithm>
#include <string>
#include <utility>

#include "host/Display.h"
#include "toolkit/gameui/Button.h"
#include "toolkit/ui/Node.h"

namespace {

constexpr int layers = 5; // that move behind the panel
constexpr double panelWidth = 1195, panelEdge = 5;

std::string ballName(const char* name, int ball) {
    return fill(name, {ball});
}

} // namespace

Scene_main::Scene_main() : GameScene("scene_main", Inner::later) {
    for (const char* section : {"CSD_mainui", "CSD_titleGeneral"}) {
        createInner(section);
        symbols[section].show();
    }
    symbols["btn_titleGeneral_teach"].show();
    title_ = own<Logic_generalTitle>(symbols, selectors);
    host_ = own<Widget_mainMaster>(rtAgent, symbols["cont_mainNpc_qvr"], false);
    chat_ = own<Widget_chatFriendBtn>(rtAgent, symbols["cont_titleGeneral_friendbtn"]);
    listen();
    registerScroll();

    for (int ball = 1; ball <= ballCount; ++ball) {
        auto& action = balls_[ball - 1];
        action = own<Action_mainBall>(symbols[ballName("cont_mainui_act_mainBall_%02d", ball)], ball + 1);
        action->ballWait();
    }
    cue_ = own<Action_mainCue>(symbols["cont_mainui_act_mainCue"]);
    cue_->lightShow();
    task_ = own<Action_mainTask>(symbols["cont_mainui_act_mainTask"]);
    task_->noReceiveTask();
}

void Scene_main::listen() {
    const std::pair<const char*, Event<>&> buttons[] = {
        {"btn_mainui_ball_01", evMaster}, {"btn_mainui_ball_02", evClub},
        {"btn_mainui_ball_03", evFamous}, {"btn_mainui_ball_04", evLadder},
        {"btn_mainui_ball_05", evLeague}, {"btn_mainui_ball_06", evTopActivity},
        {"btn_mainui_cue", evCueBox},     {"btn_mainui_task", evTask},
        {"btn_mainui_market", evMarket},  {"btn_mainui_friend", evFriend},
        {"btn_mainui_mail", evMail},      {"btn_mainui_notice", evNotice},
        {"btn_mainui_rank", evRank},      {"btn_titleGeneral_teach", evTeach}};
    for (auto& [name, event] : buttons) {
        gameui::Button& button = symbols.button(name);
        listeners_ += button.evTapped->add([&event = event](auto&) { event(); });
        // A ball that lies dark still answers: what it leads to is shut, and says why.
        listeners_ += button.evDisabledTouch.add([&event = event] { event(); });
    }
}

// The layers behind the panel move the less, the farther away they are. On the widest screens the room stands
// in the middle.
void Scene_main::registerScroll() {
    const double room = the<Display>().content().w - panelWidth;
    auto settings = std::make_shared<ui::ScrollSettings>();
    settings->rtAgent = &rtAgent;
    settings->maxValue = std::max(0.0, -room);
    settings->friction = 200;
    settings->maxVelocity = 20;
    settings->elasticBound = panelEdge;
    const double left = std::max(0.0, room / 2);
    settings->getPosition = [this, left] {
        const UIBase* panel = symbols.find("pos_mainui");
        return panel ? left - panel->getPosition().x - panelEdge : 0;
    };
    settings->setPosition = [this, left](double value) {
        UIBase* panel = symbols.find("pos_mainui");
        if (!panel) return;
        const double x = -value - panelEdge;
        panel->setPosition(left + x, {});
        for (int layer = 0; layer < layers; ++layer)
            symbols["area_mainui_" + std::to_string(layer)].setPosition(left + 0.2 * (layer + 1) * x, {});
    };
    settings->setPosition(0);
    UIBase& area = symbols["slide_mainui"];
    ui::getOrRegisterNode(rtAgent, *area.getNode())
        ->withShape(ui::Rect(area.getLocalRect()))
        .catchScroll(settings);
}

void Scene_main::start(int ball) {
    balls_[ball - 1]->ballStart();
    symbols[ballName("s9_mainui_ball_%02d_bg", ball)].show();
}

void Scene_main::bringIn(int ball, Done done) {
    balls_[ball - 1]->ballMove([this, ball, done = std::move(done)] {
        start(ball);
        if (done) done();
    });
}

void Scene_main::setBallsState(const BallStates& states) {
    for (int ball = 1; ball <= ballCount; ++ball) {
        const BallState& state = states[ball - 1];
        if (state.actState) start(ball);
        symbols.button(ballName("btn_mainui_ball_%02d", ball)).setEnabled(state.btnState);
    }
}

void Scene_main::setGuideBallsState(const BallStates& states, Done done) {
    for (int ball = 1; ball <= ballCount; ++ball)
        symbols.button(ballName("btn_mainui_ball_%02d", ball)).setEnabled(states[ball - 1].btnState);
    bringInFrom(1, states, done);
}

void Scene_main::bringInFrom(int ball, const BallStates& states, const Done& done) {
    while (ball <= ballCount && !states[ball - 1].actState) ++ball;
    if (ball > ballCount) {
        if (done) done();
        return;
    }
    bringIn(ball, [=, this] { bringInFrom(ball + 1, states, done); });
}

void Scene_main::setOneBallState(int ball, const BallState& state, Done done) {
    symbols.button(ballName("btn_mainui_ball_%02d", ball)).setEnabled(state.btnState);
    if (state.actState && !getBallState(ball)) return bringIn(ball, std::move(done));
    if (done) done();
}

void Scene_main::showBallClickFX(int ball) {
    ballHint_ = own<Action_guideMainBallFX>(symbols[ballName("cont_mainui_act_mainBall_%02d", ball)]);
    ballHint_->showClickFX();
}

void Scene_main::showLock(const std::string& door, bool isLocked) {
    symbols["spi_mainui_" + door + "_lock"].setVisible(isLocked);
}

void Scene_main::showCueClickFX() {
    if (cueHint_) return;
    cueHint_ = own<Action_guideMainCueFX>(symbols["cont_mainui_act_mainCue_guide"]);
    cueHint_->fxShow();
}
