#include "game/ladder/Widget_ladderResult.h"

Widget_ladderResult::Widget_ladderResult(RtAgent& owner, UIBase& father)
    : GameWidget(owner, "unit_resultLadder", father), praises_(rtAgent, symbols, "resultLadder") {
    playerInfo =
        own<Widget_ladderResultInfo>(rtAgent, symbols["cont_resultLadder_Unit_resultClubRole_player"]);
    enemyInfo = own<Widget_ladderResultInfo>(rtAgent, symbols["cont_resultLadder_Unit_resultClubRole_enemy"]);
}
