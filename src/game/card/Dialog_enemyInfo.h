#pragma once

#include "game/card/PlayerCard.h"

// Another player's card, to be looked at. Where nothing ends it, nobody holds it:
//     stand<Dialog_enemyInfo>(friend);
class Dialog_enemyInfo : public PlayerCard {
public:
    // As the server tells of a friend or an opponent: {head, nickname, lv, exp, vipLv, info, titleRole,
    // masterRing}.
    explicit Dialog_enemyInfo(const Record& player);
    using PlayerCard::dialogHide;
};
