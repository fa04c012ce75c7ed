#include "game/card/Widget_playerDesc.h"

#include <cmath>

#include "toolkit/gameui/WaterflowLayoutPanel.h"

namespace {

const char* clipName(Widget_playerDesc::Panel panel) {
    constexpr const char* names[] = {"info", "head", "cup"};
    return names[static_cast<size_t>(panel)];
}

} // namespace

Widget_playerDesc::Widget_playerDesc(RtAgent& owner, UIBase& father)
    : GameWidget(owner, "unit_popRoleDesc", father), slide_(own<GameAction>("unit_popRoleDesc", symbols)) {}

void Widget_playerDesc::initBaseInfo(const PlayerStat& stat) {
    const double total = stat.win + stat.lose;
    const double rate = total > 0 ? std::floor(stat.win * 100 / total) : 0;
    symbols.label("fnt_popRoleDesc_yigan").setText(stat.perfect);
    symbols.label("fnt_popRoleDesc_shengchang").setText(stat.win);
    symbols.label("fnt_popRoleDesc_shenglv").setText(numberText(rate) + "%");
}

void Widget_playerDesc::initPlayerPower(const Powers& powers) {
    symbols.get<gameui::WaterflowLayoutPanel>("scr_popRoleDesc_slt_popRolePower")
        .showItems(powers.size(), [&](UIBase& cell, int index) {
            return powers_.emplace_back(own<Widget_playerInfoPower>(rtAgent, cell, index)).get();
        });
    setPlayerPower(powers, powers);
}

void Widget_playerDesc::setPlayerPower(const Powers& from, const Powers& to) {
    for (size_t i = 0; i < powers_.size(); ++i) powers_[i]->setPowerPro(from[i], to[i]);
}

void Widget_playerDesc::initVerticalBar(int times) {
    games_ = own<Widget_playerInfoVerticalBar>(rtAgent, symbols["cont_popRoleDesc_powerDesc"]);
    setVerticalBar(times, times);
}

void Widget_playerDesc::setVerticalBar(double from, double to, std::function<void()> done) {
    games_->setBar(from, to, roundOfMatches, std::move(done));
}

void Widget_playerDesc::initTitleName(const TitleIds& title) {
    title_ = own<Action_titleName>(symbols["cont_popRoleDesc_title_1"], title);
}

void Widget_playerDesc::initPlayerHead(const std::vector<const HeadData*>& heads) {
    symbols.get<gameui::WaterflowLayoutPanel>("scr_popRoleDesc_slt_popRoleHead")
        .showItems(heads.size(), [&](UIBase& cell, int index) {
            auto& head = heads_.emplace_back(own<Widget_playerHead>(rtAgent, cell, *heads[index - 1]));
            head->evHead.always([this](const std::string& id) { evChangeHead(id); });
            return head.get();
        });
}

void Widget_playerDesc::initPlayerRing(const Net_master::Rings& owned, bool isPlayer) {
    const auto all = Config_master::getRingDataList(Config_master::getRingIDList());
    auto ringOf = [&](int city) {
        auto ring = owned.find(city);
        return ring == owned.end() ? Net_master::Ring() : ring->second;
    };
    symbols.list("hor_popRoleDesc_slt_popRoleRing")
        .createList(
            [&](UIBase& cell, int city) {
                return rings_
                    .emplace_back(
                        own<Widget_playerRing>(rtAgent, cell, *all[city - 1], city, ringOf(city), isPlayer))
                    .get();
            },
            static_cast<int>(all.size()) - 1);
}

void Widget_playerDesc::initPlayerCup(int places) {
    symbols.list("hor_popRoleDesc_slt_popRoleCup")
        .createList(
            [&](UIBase& cell, int) { return cups_.emplace_back(own<Widget_playerCup>(rtAgent, cell)).get(); },
            places);
}

void Widget_playerDesc::changeDescInfo(Panel panel) {
    const Panel next = panel == panel_ ? Panel::info : panel;
    if (next == panel_) return;
    lock_ = InputLock(rtAgent);
    slide_->play(clipName(panel_) + std::string("_to_") + clipName(next), [this] { lock_.release(); });
    panel_ = next;
}
