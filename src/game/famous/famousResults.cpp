#include "game/famous/famousResults.h"

#include <cmath>
#include <string>

#include "toolkit/effects/transition.h"

Widget_famousResult::Widget_famousResult(RtAgent& owner, UIBase& father)
    : GameWidget(owner, "unit_resultFamous", father),
      shots_{BallLayer(symbols["nod_cont_liangan_ball"])},
      numbers_{BallLayer(symbols["nod_cont_lianhao_ball"])} {}

void Widget_famousResult::updateData(const FamousScore& score) {
    const struct {
        const char* name;
        double points, byCue;
    } rows[] = {{"normal", score.bScore, score.nCueScore},
                {"liangan", score.lgScore, score.gCueScore},
                {"lianhao", score.lhScore, score.hCueScore}};
    for (auto& row : rows) {
        const std::string name = std::string("fnt_resultFamous_") + row.name;
        gameui::Label &points = symbols.label(name), &byCue = symbols.label(name + "_cue");
        transition::timePeriod(rtAgent, countTime, [&points, &byCue, row](double part) {
            points.setText(std::floor(row.points * part));
            byCue.setText("+" + numberText(std::floor(row.byCue * part)));
        });
    }
}

void Widget_famousResult::comboBallShow(const FamousScore::Combos& combos) {
    shots_.chains = combos.lg;
    numbers_.chains = combos.lh;
    showNext(shots_);
    showNext(numbers_);
}

// Balls touch almost; chains stand apart.
void Widget_famousResult::showNext(Row& row) {
    constexpr double pace = 0.3, step = 28, gap = 12;
    if (row.shown == row.chains.size()) return;
    rtAgent.wait(pace, [this, &row] {
        for (int ball : row.chains[row.shown])
            addBall(row.layer, ball, step * row.balls++ + gap * double(row.shown));
        ++row.shown;
        showNext(row);
    });
}

void Widget_famousResult::addBall(BallLayer& layer, int ball, double x) {
    Logic_gameBall& shown = *balls_.emplace_back(own<Logic_gameBall>(rtAgent, layer, ball));
    shown.setPosition(x, 0);
    UIBase& place = *places_.emplace_back(gameui::newRoot(rtAgent, shown.getNode()));
    flashes_.emplace_back(own<GameAction>("act_nextBall", place))->play("ani_result_ball_effect");
}

void Widget_famousResult::rewardShow(const std::vector<Reward>& rewards) {
    for (const char* type : {"chip", "piece"}) {
        double amount = 0;
        for (const Reward& reward : rewards)
            if (reward.type == type) amount = reward.num;
        symbols.label(std::string("fnt_resultFamous_") + type).setText("x " + numberText(amount));
    }
}

void Widget_famousResult::goalShow(double points) {
    symbols["nod_resultFamous_reward"].hide();
    gameui::Label& goal = symbols.label("txt_resultFamous_goal");
    goal.setText(fill(goal.getText(), {points}));
    goal.show();
}

Widget_famousResultSpecialWin::Widget_famousResultSpecialWin(RtAgent& owner, UIBase& father)
    : GameWidget(owner, "unit_resultFamousSpecialWin", father),
      row_(own<Widget_titleBallBg>(rtAgent, symbols["cont_resultFamousSpecialWin"])) {}

void Widget_famousResultSpecialWin::resultLife(const Lives& lives) {
    constexpr int holes = 7;
    const int gained = lives.curLife - lives.lastLife;
    row_->initTargetHoles(holes);
    row_->initLifeBalls(lives.lastLife);
    row_->addLifeBalls(gained);

    const std::string text = "txt_resultFamousSpecialWin_";
    if (!lives.isPass && lives.addLife == 0 && gained == 0) return symbols[text + "wrong"].show();
    if (lives.lastLife == FamousScore::mostLives) return symbols[text + "3"].show();
    gameui::Label& told = symbols.label(text + "1");
    told.setText(fill(told.getText(), {gained}));
    told.show();
}
