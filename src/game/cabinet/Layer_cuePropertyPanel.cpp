#include "game/cabinet/Layer_cuePropertyPanel.h"

#include <map>
#include <utility>
#include <vector>

#include "session/analysismanager.h"

namespace {

using Buttons = Layer_cuePropertyPanel::Buttons;

constexpr double holdInterval = 0.01;

const std::map<Buttons, std::vector<const char*>> groups = {
    {Buttons::upgrade, {"s9_cueProperty_develop_btn_bg_2", "s9_cueProperty_develop_btn_bg_3"}},
    {Buttons::buy,
     {"s9_cueProperty_develop_btn_bg_1", "img_cueDescBtn", "btn_cueDescBtn_2", "s9_cueProperty_price_os",
      "s9_cueProperty_price_is"}},
    {Buttons::show, {"s9_cueProperty_develop_btn_bg_1", "img_cueDescBtn", "btn_cueDescBtn_3"}},
    {Buttons::combine,
     {"s9_cueProperty_develop_btn_bg_1", "img_cueDescBtn", "btn_cueDescBtn_4", "s9_cueProperty_price_os",
      "s9_cueProperty_price_is_chip"}},
    {Buttons::equip, {"s9_cueProperty_develop_btn_bg_1", "img_cueDescBtn", "btn_cueDescBtn_ingame"}},
};

template <class Hint>
Own<CueHint> hint(UIBase& place) {
    Own<CueHint> made = own<Hint>(place);
    made->showTips();
    return made;
}

} // namespace

Layer_cuePropertyPanel::Layer_cuePropertyPanel(gameui::CCSRoot& place)
    : CueLayer(place, "layer_cueProperty") {
    sparks_ = symbols["cont_cueProperty_ptc_cue_clickUpgrade"].getNode()->add<ParticleEmitter>(
        "res://ani/asset/system/cue/ptc/cue_clickUpgrade.plist", rtAgent, ParticleOptions{.inEmitter = true});
    sparks_->stop();
    setButtonType(Buttons::show);
    catchHold();
    onTap("btn_cueDescBtn_develop", [this] { evBtnDevelopTapped(); });
    onTap("btn_cueDescBtn_2", [this] { evBtnBuyTapped(); });
    onTap("btn_cueDescBtn_3", [this] { evBtnShowTapped(); });
    onTap("btn_cueDescBtn_4", [this] { evBtnCombineTapped(); });
    onTap("btn_cueDescBtn_ingame", [this] { evBtnEquipTapped(); });
    listeners_ += selectors.listen("swh_cueProperty_evOn", [this] { setContentType(Content::property); });
    listeners_ += selectors.listen("swh_cueProperty_evOff", [this] {
        setContentType(Content::desc);
        analysismanager::log("cueBox_cueInfoClick");
    });
}

void Layer_cuePropertyPanel::catchHold() {
    gameui::Button& button = symbols.button("btn_cueDescBtn_LevelUp");
    button.setHoldingOn(0, holdInterval);
    listeners_ += button.evHoldBegin.add([this] {
        sparks_->start();
        evHoldBegin();
    });
    listeners_ += button.evHolding.add([this](double time, double) { evHolding(time); });
    listeners_ += button.evHoldEnd.add([this] {
        sparks_->stop();
        evHoldEnd();
    });
}

void Layer_cuePropertyPanel::setButtonType(Buttons type) {
    if (std::exchange(buttons_, type) == type) return;
    for (auto& [other, controls] : groups)
        for (const char* control : controls) symbols[control].hide();
    for (const char* control : groups.at(type)) symbols[control].show();
}

void Layer_cuePropertyPanel::setContentType(Content type) {
    content_ = type;
    if (cue_) setData();
}

void Layer_cuePropertyPanel::fillContent() {
    UIBase& place = symbols["cont_cueProperty_desc"];
    property_.reset();
    desc_.reset();
    if (content_ == Content::property) {
        property_ = own<Widget_cueProPertyDesc>(rtAgent, place);
        property_->initInfo(*cue_);
    } else {
        desc_ = own<Widget_cueDesc>(rtAgent, place);
        desc_->initInfo(*cue_);
    }
}

void Layer_cuePropertyPanel::setData(Cue::Ptr cue) {
    if (cue) cue_ = std::move(cue);
    fillContent();
    const CueTemplate& data = cue_->data;
    const bool forSale = !data.shopID.empty();
    symbols.label("txt_cueProperty_name").setText(data.name);
    symbols.label("txt_cueProperty_price").setText(forSale ? "售价" : "暂时无法购买");
    symbols.label("fnt_cueProperty_price")
        .setText(forSale && data.price ? Record(data.price->amount) : Record());
    symbols["img_cueProperty_price"].setVisible(forSale);
    symbols.button("btn_cueDescBtn_2").setEnabled(forSale);
    symbols.label("fnt_cueProperty_price_chip").setText(cue_->combineCost());
}

void Layer_cuePropertyPanel::setEquipBtnState(Cue::OwnState state) {
    symbols.button("btn_cueDescBtn_ingame").setEnabled(state != Cue::OwnState::equiped);
}

void Layer_cuePropertyPanel::changeNumeric(const Cue& cue, Done done) {
    if (property_)
        property_->changeNumeric(cue, std::move(done));
    else if (done)
        done();
}

void Layer_cuePropertyPanel::showLvUpTipsAction(bool shown) {
    lvUp_.reset();
    if (shown) lvUp_ = hint<Action_guideCueLvUp>(symbols["cont_cueDescBtn_develop_act_cue_lvUpFX"]);
}

void Layer_cuePropertyPanel::showAdvanceTipsAction(bool shown) {
    advance_.reset();
    if (shown) advance_ = hint<Action_guideCueAdvance>(symbols["cont_cueDescBtn_develop_act_cue_advanceFX"]);
}

void Layer_cuePropertyPanel::showMixTipsAction() {
    mix_ = hint<Action_guideCueMix>(symbols["cont_cueDescBtn_act_cue_advanceFX_mix"]);
}

void Layer_cuePropertyPanel::createMaster(const Guide& guide, Done done) {
    if (!master_) master_ = own<Widget_mainMaster>(rtAgent, symbols["cont_cueProperty_guide_npcQvr"], true);
    master_->talkShow(guide, std::move(done));
}
