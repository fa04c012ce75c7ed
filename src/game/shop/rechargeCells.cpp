#include "game/shop/rechargeCells.h"

#include <algorithm>
#include <array>

#include "shell/aniCacher.h"
#include "shell/publicFuncs.h"
#include "toolkit/effects/transition.h"

namespace {

constexpr double rainTime = 3, slideTime = 0.2;
constexpr double aboveScreen = 90; // where chips that fall are born, 60 more or less
constexpr const char* sheet = "res://ani/asset/general/spi/general_01.plist";

struct Plate {
    int crit;
    const char* frame;
};
constexpr std::array plates = {
    Plate{1, "img_recharge_chipscrit_05.png"}, Plate{2, "img_recharge_chipscrit_01.png"},
    Plate{4, "img_recharge_chipscrit_02.png"}, Plate{8, "img_recharge_chipscrit_03.png"},
    Plate{16, "img_recharge_chipscrit_04.png"}};

// How far something has slid at a part of the time: a little beyond its end, and back.
double slideAt(double way, bool forth, double part) {
    constexpr double beyond = 5;
    const bool first = part < 0.5;
    const double half = first ? 2 * part : 2 * part - 1;
    if (forth) return first ? half * (way + beyond) : way + beyond - half * beyond;
    return first ? half * beyond : beyond - half * (way + beyond);
}

} // namespace

Action_chipCri::Action_chipCri(UIBase& father) : GameAction("act_rechargeChipscrit", father) {
    symbols["spi_glowFX"].hide();
    showPlate(1);
}

void Action_chipCri::showPlate(int crit) {
    auto plate = std::ranges::find(plates, crit, &Plate::crit);
    if (plate == plates.end()) plate = plates.begin();
    for (auto& old : plates_) old->remove();
    plates_.clear();
    for (const char* place : {"cont_rechargeChipscrit", "cont_rechargeChipscritFX"})
        plates_.push_back(publicFuncs::createOneImgWithPlist(rtAgent, symbols[place], sheet, plate->frame));
}

void Action_chipCri::randomCri(int crit, std::function<void()> done) {
    roll(0, crit, std::move(done));
}

void Action_chipCri::roll(size_t step, int crit, std::function<void()> done) {
    if (step < plates.size()) {
        showPlate(plates[step].crit);
        return play("act_chipscrit_2x_move", [this, step, crit, done] { roll(step + 1, crit, done); });
    }
    showPlate(crit);
    symbols["spi_glowFX"].show();
    play("act_chipscrit_2x_stop", std::move(done));
}

Widget_rechargeChip::Widget_rechargeChip(RtAgent& owner, UIBase& father, const ExchangeData& data)
    : GameWidget(owner, "unit_rechargeChip", father),
      data_(data),
      format_(symbols.label("txt_rechargeChip_desc").getText()),
      crit_(own<Action_chipCri>(symbols["cont_rechargeChip_crit"])) {
    // The rain falls over the whole screen, from above it.
    DisplayNode& place = *symbols["cont_rechargeChip_act"].getNode();
    rain_ = place.add<ParticleEmitter>("res://ani/asset/general/ptc/chips_fallingdown.plist", rtAgent);
    const Point origin = place.localToWorld({0, 0});
    rain_->setParticlePosition(-origin.x, -origin.y - aboveScreen);
    rain_->stop();
    listeners_ += selectors.listen("btn_rechargeChip_desc_confirm_evTapped", [this] { evBuyChip(); });
}

void Widget_rechargeChip::setCostAndGetInfo(int times) {
    const double price = data_.priceAfter(times);
    symbols.label("fnt_rechargeChip_gem_num").setText(price);
    symbols.label("fnt_rechargeChip_chip_num").setText(data_.num);
    symbols.label("txt_rechargeChip_desc").setText(fill(format_, {price, data_.num, times}));
}

void Widget_rechargeChip::setHistoryBuyInfo(double price, int crit) {
    symbols.label("fnt_rechargeChip_history_cost_num").setText(price);
    symbols.label("fnt_rechargeChip_history_get_num").setText(data_.num * crit);
    symbols.label("fnt_rechargeChip_history_times").setText(crit);
}

void Widget_rechargeChip::buyChipsAction(int crit, std::function<void()> done) {
    crit_->randomCri(crit, [this, crit, done = std::move(done)] {
        rain_->setDensity(crit);
        rain_->start();
        rtAgent.wait(rainTime, [this, done] {
            done();
            if (rain_) rain_->stop();
        });
    });
}

Widget_rechargeTicket::Widget_rechargeTicket(RtAgent& owner, UIBase& father, const ExchangeData& data)
    : GameWidget(owner, "unit_rechargeTicket", father),
      data_(data),
      format_(symbols.label("txt_rechargeTicket_desc").getText()),
      tickets_(own<GameAction>("act_rechargeTicket", symbols["cont_rechargeTicket_act"])) {
    listeners_ += selectors.listen("btn_rechargeTicket_confirm_evTapped", [this] { evBuyTicket(); });
}

void Widget_rechargeTicket::setBuyAndGetInfo(int times) {
    const double price = data_.priceAfter(times);
    symbols.label("fnt_rechargeTicket_cost_gem_num").setText(price);
    symbols.label("fnt_rechargeTicket_get_num").setText(data_.num);
    symbols.label("txt_rechargeTicket_desc").setText(fill(format_, {price, data_.num, times}));
}

Widget_rechargeDiamond::Widget_rechargeDiamond(RtAgent& owner, UIBase& father, const GemPack& pack)
    : GameWidget(owner, "slt_rechargeDiamond", father) {
    symbols.label("txt_rechargeDiamond_name").setText(pack.name);
    symbols.label("fnt_rechargeDiamond_name").setText(pack.num);
    symbols.label("fnt_rechargeDiamond_price").setText(pack.price);
    symbols.label("txt_rechargeDiamond_desc").setText(pack.desc);
    DisplayNode& place = *symbols["cont_rechargeDiamond_img"].getNode();
    pack.iconBg.create(place, rtAgent);
    pack.icon.create(place, rtAgent);
    listeners_ += selectors.listen("btn_rechargeDiamond_evTapped", [this] { evRechargeGem(); });
}

Widget_rechargeVip::Widget_rechargeVip(RtAgent& owner, UIBase& father, const VipPrivilege& privilege)
    : GameWidget(owner, "slt_rechargeVip", father) {
    symbols.label("txt_rechargeVip_name").setText(privilege.name);
    symbols.label("txt_rechargeVip_desc").setText(privilege.desc);
    privilege.icon.create(*symbols["cont_rechargeVip_icon"].getNode(), rtAgent);
    showState(false);
    listeners_ += selectors.listen("ckb_rechargeVip_evOff", [this] { evOpen(true); });
    listeners_ += selectors.listen("ckb_rechargeVip_evOn", [this] { evOpen(false); });
}

void Widget_rechargeVip::showState(bool open) {
    symbols.toggle("ckb_rechargeVip").setState(!open);
    symbols["spi_rechargeVip_arrow_on"].setVisible(open);
    symbols["spi_rechargeVip_arrow_off"].setVisible(!open);
    symbols.label("txt_rechargeVip_name")
        .setTextColor(open ? Color{1, 1, 1, 1} : Color{1, 0.592156862745098, 0.06274509803921569, 1});
}

VipList::VipList(RtAgent& owner, gameui::WaterflowLayoutPanel& list) : agent_(owner), list_(list) {
    const std::vector<VipPrivilege> all = Config_recharge::getVipDescs();
    list_.showItems(all.size(), [&](UIBase& cell, int index) {
        auto& item = items_.emplace_back(own<Widget_rechargeVip>(agent_, cell, all[index - 1]));
        item->evOpen.always([this, place = items_.size() - 1](bool open) { turn(place, open); });
        return item.get();
    });
}

void VipList::turn(size_t item, bool open) {
    items_[item]->showState(open);
    const std::optional<size_t> before = std::exchange(open_, open ? std::optional(item) : std::nullopt);
    if (!open) return slide(item, false, {});
    if (!before) return slide(item, true, {});
    items_[*before]->showState(false);
    slide(*before, false, [this, item] { slide(item, true, {}); });
}

// The text comes from behind its title, and those below make room. The list glides along until both are seen.
void VipList::slide(size_t item, bool open, std::function<void()> done) {
    lock_ = InputLock(agent_);
    UIBase& text = items_[item]->symbols["txt_space"];
    const double textHeight = text.getSize().h, titleHeight = items_[item]->getSize().h;
    if (open) text.show();
    std::vector<double> starts;
    for (auto& moved : items_) starts.push_back(moved->getPosition().y);
    const double range = list_.getScrollMaxVal(), from = list_.scrolled(), top = starts[item];
    const double to = std::clamp(from, top + titleHeight + textHeight - list_.getSize().h, top);
    transition::timePeriod(
        agent_, slideTime,
        [=, this, &text, start = text.getPosition().y](double part) {
            text.setPosition({}, start + slideAt(titleHeight, open, part));
            for (size_t i = item + 1; i < items_.size(); ++i)
                items_[i]->setPosition(UIBase::Maybe(), starts[i] + slideAt(textHeight, open, part));
            list_.setScrollMaxVal(range + slideAt(textHeight, open, part));
            if (open) list_.setContainerPosition1(from + (to - from) * part);
        },
        [=, this, &text] {
            lock_.release();
            if (!open) text.hide();
            if (done) done();
        });
}
