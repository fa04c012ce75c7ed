#include "game/famous/Dialog_famousReadyTips.h"

#include <utility>

#include "game/famous/famousPictures.h"
#include "shell/publicFuncs.h"

namespace {

// What becomes of a ball of two lives, and why. Without a motion nothing does.
struct LifeRule {
    const char *before, *motion, *after, *text;
};
constexpr LifeRule normalRules[] = {{"wait_all", "loss_up", "wait_half", "无球落袋"},
                                    {"wait_all", "loss_all", "", "母球落袋"}};
constexpr LifeRule specialRules[] = {{"", "", "", "无球落袋"}, {"", "get_all", "wait_all", "成功过关"}};

// Shows it again and again.
void playRule(RtAgent& agent, UIBase& place, const LifeRule& rule) {
    constexpr double round = 2.4, start = 0.8;
    auto ball = famousPictures::newLifeBall(place, "wait_all");
    auto show = [ball](std::string_view state) {
        ball->setVisible(!state.empty());
        ball->changeAction(state);
    };
    auto play = [&agent, ball, show, rule] {
        show(rule.before);
        agent.wait(start, [ball, show, rule] {
            ball->show();
            ball->playAction(rule.motion, [show, rule] { show(rule.after); });
        });
    };
    play();
    agent.interval(round, play);
}

} // namespace

Dialog_famousReadyTips::Dialog_famousReadyTips(RtAgent& owner)
    : GameDialog(owner, "pop_readyTips"),
      knowledgeWidget(own<Widget_famousKnowledge>(rtAgent, symbols["cont_readyTips_unit_famousReadyTips"])) {
    listeners_ += selectors.listen("btn_readyTips_evTapped", [this] { dialogHide(); });
}

void Dialog_famousReadyTips::setInfo(const FamousStage& stage) {
    const std::string words[] = {std::to_string(stage.balls), stage.isSpecial() ? "special" : "normal"};
    double widths[2];
    for (int i = 0; i < 2; ++i)
        widths[i] = publicFuncs::createOneImgWithPlist(
                        rtAgent, symbols["cont_readyTips_title_" + std::to_string(i + 1)],
                        "res://ani/asset/game/act/act_famous_01.plist", "text_famous_" + words[i] + ".png")
                        ->getSize()
                        .w;
    // Side by side in the middle of their plate.
    symbols["cont_readyTips_title_1"].setPosition(-widths[1] / 2, {});
    symbols["cont_readyTips_title_2"].setPosition(widths[0] / 2, {});
    symbols["s9_readyTips_title"].show();
    showLives(stage.isSpecial());
    symbols["area_readyTips_normal"].setVisible(!stage.isSpecial());
    symbols["area_readyTips_special"].setVisible(stage.isSpecial());
    if (!stage.isSpecial()) showTargets(stage);
}

void Dialog_famousReadyTips::showLives(bool special) {
    for (int i = 0; i < 2; ++i) {
        const LifeRule& rule = (special ? specialRules : normalRules)[i];
        const std::string number = std::to_string(i + 1);
        auto slot = [&](int n) -> UIBase& {
            return symbols["ani_readyTips_ani_famous_life_" + std::to_string(2 * i + n)];
        };
        symbols.label("txt_readyTips_rule_" + number).setText(rule.text);
        famousPictures::newLifeBall(slot(1), "wait_all");
        if (!*rule.motion) continue;
        symbols["img_readyTips_arrow_" + number].show();
        playRule(rtAgent, slot(2), rule);
    }
}

void Dialog_famousReadyTips::showTargets(const FamousStage& stage) {
    constexpr const char* marks[] = {"target_wait", "chip_wait", "piece_wait"};
    symbols["area_readyTips_targets"].show();
    for (int i = 0; i < 3; ++i) {
        const std::string number = std::to_string(i + 1);
        famousPictures::newTarget(symbols["ani_readyTips_target_" + number], marks[i]);
        symbols.label("fnt_readyTips_target_" + number).setText(stage.target[i]);
    }
}

void Dialog_famousReadyTips::setCurScore(double score) {
    symbols.label("fnt_readyTips_score").setText(score);
}

void Dialog_famousReadyTips::dialogShow() {
    if (!std::exchange(shown_, true)) appear("pop_readyTips_in");
}

void Dialog_famousReadyTips::dialogHide() {
    if (!std::exchange(shown_, false)) return;
    disappear("pop_readyTips_out", [this] {
        root().hide();
        knowledgeWidget->closeKnowLedge();
        evClose(std::exchange(isFirst_, false));
    });
}
