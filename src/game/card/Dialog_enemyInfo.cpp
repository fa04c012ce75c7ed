#include "game/card/Dialog_enemyInfo.h"

#include "game/profile/Config_exp.h"
#include "session/analysismanager.h"
#include "toolkit/core/text.h"

Dialog_enemyInfo::Dialog_enemyInfo(const Record& player) {
    for (const char* own : {"btn_role_chg_head", "spi_role_changename", "btn_role_changename"})
        symbols[own].hide();
    const int lv = player["lv"].integer(1);
    setInfo({.nickname = asWritten(player["nickname"].text()),
             .head = player["head"].text(),
             .lv = lv,
             .exp = player["exp"].number(),
             .upgradeExp = static_cast<double>(Config_exp::getUpgradeExp(lv)),
             .vipLv = player["vipLv"].flag()});

    body_->initPlayerRing(Net_master::ringsOf(player["masterRing"]), false);
    const PlayerStat stat(player["info"]);
    body_->initBaseInfo(stat);
    body_->initPlayerPower(powersOf(stat.attr));
    body_->initVerticalBar(stat.times);
    body_->initTitleName(textList(player["titleRole"]));

    listeners_ += selectors.listen("btn_role_evTapped", [this] { dialogHide(); });
    dialogShow();
    analysismanager::log("role_enemyHeadClick");
}
