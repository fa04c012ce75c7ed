#include "game/checkin/signInCards.h"

#include <algorithm>
#include <utility>

#include "host/App.h"
#include "host/Display.h"
#include "toolkit/core/async.h"
#include "toolkit/core/text.h"
#include "toolkit/effects/transition.h"
#include "toolkit/ui/Node.h"

namespace {

constexpr double growTime = 0.5, openWidth = 386, tipShift = 64;

} // namespace

Widget_signInReward::Widget_signInReward(RtAgent& owner, UIBase& father, const CheckIn::Reward& reward)
    : GameWidget(owner, "slt_signIn_reward", father) {
    const Drop& info = *reward.info;
    info.icon.create(*symbols["cont_signIn_reward_img"].getNode(), rtAgent);
    symbols.label("txt_signIn_reward").setText("x" + Record(info.isCurrency ? info.num : 1).text());
    symbols["spi_signIn_reward"].setVisible(reward.isReward);
    auto touch = symbols["btn_signIn_reward"].touchNode();
    listeners_ += touch->evTouchDown.add([this, &info](DisplayNode&, ui::TouchEvent& finger) {
        tips_.reset();
        tips_ = own<Widget_itemTips>(rtAgent, info.tips, info.tipsSize);
        const Point at = the<Display>().screenToContent({finger.x, finger.y});
        const double half = tips_->symbols["s9_itemTips_bg"].getSize().w / 2;
        tips_->setPosition(std::max(at.x - tipShift, half), at.y);
    });
    listeners_ += touch->evTouchUp.add([this](auto&&...) { clearTips(); });
}

Widget_signInReward::Widget_signInReward(RtAgent& owner, UIBase& father, const Reward& won)
    : GameWidget(owner, "slt_signIn_reward", father) {
    won.icon.create(*symbols["cont_signIn_reward_img"].getNode(), rtAgent);
    const bool counted = won.isCurrency && won.type != "vipExperience";
    symbols.label("txt_signIn_reward").setText(counted ? "x" + Record(won.num).text() : "x 1");
    symbols["spi_signIn_reward"].hide();
}

Widget_signIn::Widget_signIn(RtAgent& owner, UIBase& father, int number, const CheckIn::Day& day)
    : GameWidget(owner, "slt_signIn", father), turn_(own<GameAction>("slt_signIn", symbols)) {
    const MiniGame& game = *day.game;
    game.icon.create(*symbols["cont_signIn_icon"].getNode(), rtAgent);
    game.showImage.create(*symbols["cont_signIn_bg_in"].getNode(), rtAgent);
    symbols.label("txt_signIn_s").setText(fill("第%d天", {number}));
    symbols.label("txt_signIn_bg_l").setText(game.name);
    symbols.label("txt_signIn_bg_in").setText(game.desc);
    symbols["txt_signIn_bg_in"].hide();
    symbols.list("lpl_signIn_m")
        .createList(
            [&](UIBase& place, int index) {
                return rewards_.emplace_back(own<Widget_signInReward>(rtAgent, place, day.rewards[index - 1]))
                    .get();
            },
            static_cast<int>(day.rewards.size()));
}

void Widget_signIn::clearAllRewardTips() {
    for (auto& reward : rewards_) reward->clearTips();
}

void Widget_signIn::signInOpen(std::function<void()> done) {
    async::series(rtAgent,
                  {[this](Callback next) { turn_->play("act_dieOut", next); },
                   [this](Callback next) {
                       UIBase& card = symbols["s9_signIn_s"];
                       transition::change(
                           rtAgent, growTime, card.getSize().w, openWidth,
                           [&card](double width) { card.setSize(width, {}); }, [next] { next(); });
                   },
                   [this](Callback next) { turn_->play("act_turnUp", next); }},
                  std::move(done));
}
