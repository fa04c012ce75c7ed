#include "game/card/playerCells.h"

#include <cmath>

#include "game/card/playerStat.h"
#include "shell/Dialog_pushTips.h"
#include "shell/publicFuncs.h"
#include "shell/standing.h"
#include "toolkit/effects/transition.h"
#include "toolkit/gameui/gameui.h"

namespace {

constexpr double barEnds = 16, columnWidth = 22, columnEnds = 28;

std::string numbered(const char* start, int number, const char* end) {
    return start + std::string(number < 10 ? "0" : "") + std::to_string(number) + end;
}

} // namespace

Widget_playerInfoPower::Widget_playerInfoPower(RtAgent& owner, UIBase& father, int index)
    : GameWidget(owner, "slt_popRolePower", father), mirrored_(index % 2 == 0) {
    publicFuncs::createOneImgWithPlist(rtAgent, symbols["cont_popRolePower_title"],
                                       "res://ani/asset/general/spi/general_01.plist",
                                       numbered("text_role_state_", index, ".png"));
}

void Widget_playerInfoPower::fill(const char* bar, double power) {
    symbols[bar].setSize(barEnds + part(power) * (width() - barEnds), {});
}

void Widget_playerInfoPower::draw(double power) {
    if (mirrored_) {
        symbols["area_popRolePower"].setScale(-1, 1);
        symbols["cont_popRolePower_title"].setScale(-1, 1); // and back: it is read
    }
    for (const char* bar : {"sbar_popRolePower", "sbar_popRolePower_reduce"}) {
        symbols[bar].setVisible(power > 0); // the ends alone would look broken
        if (power > 0) fill(bar, power);
    }
}

// What is won shows between the old bar and the new one, and so does what is lost.
void Widget_playerInfoPower::setPowerPro(double from, double to, double total) {
    total_ = total;
    tween_.cancel();
    draw(from);
    if (from == to) return;
    const bool rising = to > from;
    UIBase& glow = symbols["spi_popRolePower_bar_fx"];
    if (rising) {
        symbols["sbar_popRolePower_add"].show();
        glow.setAlpha(1);
        glow.show();
    }
    tween_ = transition::change(
        rtAgent, 1, from, to,
        [this, rising, &glow](double power) {
            fill(rising ? "sbar_popRolePower_reduce" : "sbar_popRolePower", power);
            fill("sbar_popRolePower_add", power);
            const double way = width() - barEnds / 2;
            glow.setPosition(way - part(power) * way, {});
        },
        [this, rising, to, &glow] {
            if (to < 1) symbols["sbar_popRolePower"].hide();
            if (rising) transition::fadeOut(rtAgent, glow, 1);
        });
}

Widget_playerInfoVerticalBar::Widget_playerInfoVerticalBar(RtAgent& owner, UIBase& father)
    : GameWidget(owner, "unit_popRolePowerDesc", father),
      full_(own<GameAction>("unit_popRolePowerDesc", symbols)) {
    symbols["spi_popRolePowerDesc_FX"].show();
}

void Widget_playerInfoVerticalBar::draw(double games, double total) {
    UIBase& column = symbols["spi_popRolePowerDesc_bar"];
    const double room = symbols["s9_popRolePowerDesc_temp"].getSize().h - columnEnds;
    column.setVisible(games >= 1);
    column.setSize(columnWidth, columnEnds + (total > 0 ? games / total : 0) * room);
    symbols.label("fnt_popRolePowerDesc_num").setText(std::floor(games));
}

void Widget_playerInfoVerticalBar::setBar(double from, double to, double total, std::function<void()> done) {
    tween_.cancel();
    draw(from, total);
    if (from == to) return;
    tween_ = transition::change(
        rtAgent, 1, from, to, [this, total](double games) { draw(games, total); },
        [this, to, done = std::move(done)] {
            if (to == roundOfMatches) full_->play("act_popRolePowerDesc");
            if (done) done();
        });
}

Widget_playerRing::Widget_playerRing(RtAgent& owner, UIBase& father, const RingData& data, int city,
                                     const Net_master::Ring& owned, bool isPlayer)
    : GameWidget(owner, "slt_popRoleRing", father) {
    symbols.label("fnt_popRoleRing_num").setText("M" + std::to_string(city));
    DisplayNode& place = *symbols["cont_popRoleRing_img"].getNode();
    if (owned)
        data.icon.create(place, rtAgent);
    else
        place.add<Image>("res://ani/asset/dynamic/img/icon_ring/icon_ring_99.png")->setAnchor(0, 0);
    symbols.button("btn_popRoleRing_bg").setEnabled(isPlayer);
    listeners_ += selectors.listen("btn_popRoleRing_bg_evTapped", [time = owned.time] {
        if (time.empty()) return toast(toasts::notWon);
        stand<Dialog_pushTips>(Record::list({"获取时间：" + time, 320, 60}));
    });
}

Widget_playerHead::Widget_playerHead(RtAgent& owner, UIBase& father, const HeadData& head)
    : GameWidget(owner, "slt_popRoleHead", father) {
    if (auto icon = head.icon.create(*symbols["cont_popRoleHead_icon"].getNode(), rtAgent))
        icon->setScale(0.625, 0.625);
    listeners_ += selectors.listen("btn_popRoleHead_evTapped", [this, id = head.id] { evHead(id); });
}
