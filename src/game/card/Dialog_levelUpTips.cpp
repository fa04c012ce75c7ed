#include "game/card/Dialog_levelUpTips.h"

#include <utility>

#include "host/App.h"

Dialog_levelUpTips::Dialog_levelUpTips(const LevelUp& levelUp, std::function<void()> closed)
    : GameDialog("pop_gameFrame"), closed_(std::move(closed)) {
    symbols["btn_gameFrame_contiune"].hide();
    symbols.label("txt_gameFrame_title").setText("您的等级到达 " + std::to_string(levelUp.newLv) + "级");
    body_ = own<Widget_levelUpTips>(rtAgent, symbols["cont_gameFrame_unit"], the<UserInfo>().getBaseInfo(),
                                    levelUp);
    listeners_ += selectors.listen("btn_gameFrame_evTapped", [this] { dialogHide(); });
    appear("gameFrame_in", [this] { body_->upgradeStart(); });
}

void Dialog_levelUpTips::dialogHide() {
    leave("gameFrame_out", closed_);
}
