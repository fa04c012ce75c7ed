#include "game/master/Widget_masterResult.h"

#include <cmath>
#include <string>

#include "toolkit/effects/transition.h"
#include "toolkit/gameui/Label.h"

Widget_masterResult::Widget_masterResult(RtAgent& owner, UIBase& father, const ScoreSheet& sheet, int stars)
    : GameWidget(owner, "unit_resultMaster", father),
      stars_(own<Widget_starsBig>(rtAgent, symbols["cont_resultMaster_stars"])) {
    stars_->addStarsDynamic(stars);
    int row = 0;
    for (double points : {sheet.inBag, sheet.ring, sheet.cushion}) {
        gameui::Label& label = symbols.label("fnt_resultFamous_score_" + std::to_string(++row));
        transition::change(rtAgent, countTime, 0, points,
                           [&label](double n) { label.setText(std::floor(n)); });
    }
}
