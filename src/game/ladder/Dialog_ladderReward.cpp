#include "game/ladder/Dialog_ladderReward.h"

#include "game/ladder/Dialog_ladderRewardPop.h"
#include "game/ladder/Net_ladder.h"
#include "game/reward/Config_reward.h"
#include "host/App.h"
#include "shell/publicFuncs.h"

namespace {
constexpr int boxStep = 2, lastStep = 4;
}

Dialog_ladderReward::Dialog_ladderReward(RtAgent& owner, const Settlement& settlement,
                                         std::function<void()> closed)
    : GameDialog(owner, "pop_gameFrame"),
      rewards_(settlement.rewards),
      isBooked_(settlement.isBooked),
      closed_(std::move(closed)) {
    symbols.label("txt_gameFrame_title").setText("上周天梯赛结算");
    publicFuncs::createOneImgWithPlist(rtAgent, symbols["nod_gameFrame_btn_spi"],
                                       "res://ani/asset/general/spi/general_01.plist",
                                       "text_general_continue.png");
    body_ = own<Widget_ladderReward>(rtAgent, symbols["cont_gameFrame_unit"]);
    body_->initLastLadderInfo(settlement.before);
    body_->initCurLadderInfo(settlement.after);
    listeners_ += selectors.listen("btn_gameFrame_contiune_evTapped", [this] { changeStep(); });
    listeners_ += body_->evGet.add([this] { getReward(); });
    appear("gameFrame_in");
}

void Dialog_ladderReward::changeStep() {
    if (++step_ <= lastStep) {
        body_->changeSurface(step_);
        // Nobody leaves without the box.
        symbols["btn_gameFrame_contiune"].setVisible(step_ != boxStep);
        return;
    }
    leave("gameFrame_out", closed_);
}

void Dialog_ladderReward::getReward() {
    body_->setRewardBtnState(false);
    if (!isBooked_) Config_reward::updateReward(rewards_);
    the<Net_ladder>().boxOpened();
    body_->openThenClose([this] {
        pop_ = own<Dialog_ladderRewardPop>(rtAgent, rewards_,
                                           [this] { symbols["btn_gameFrame_contiune"].show(); });
    });
}
