#include "game/cabinet/Layer_cueSystem.h"

#include <utility>

#include "game/cabinet/wave.h"
#include "game/cue/Net_equip.h"
#include "host/App.h"
#include "host/Display.h"
#include "session/analysismanager.h"
#include "shell/publicFuncs.h"
#include "shell/standing.h"
#include "toolkit/core/async.h"
#include "toolkit/effects/transition.h"

namespace {
constexpr double figurePause = 0.5, fadeTime = 0.4;
constexpr int ferrule = 5;
} // namespace

Layer_cueSystem::Layer_cueSystem(gameui::CCSRoot& place, Cue::Ptr cue)
    : CueLayer(place, "layer_cueSystem"), cue_(std::move(cue)), part_(symbols, "cueSystem") {
    symbols["layer_cueSystem"].hide();
    publicFuncs::addCut(symbols["area_cueSystem_os"]);
    const Size content = the<Display>().content();
    wave::startWave(rtAgent, *symbols["nod_cueSystem_shader"].getNode(), content.w, content.h, cue_->quality);
    cueShow_ = own<CueShow>(symbols["cont_cueSystem_act_cueShow"], cue_);
    cueShow_->timeline().setCurrentFrame(0); // at the first slot
    burst_ = own<GameAction>("act_cueLevelupFX", symbols["nod_act_levelUp"]);
    words_ = own<GameAction>("act_cueLevelupFont", symbols["nod_act_levelUp"]);
    logo_ = own<GameAction>("act_cueLogo", symbols["cont_cueSystem_act_cueLogo_b"]);
    showLogos();
    makeButtons();
    figures_.make(rtAgent, symbols.list("ver_cueSyttem_create_slt_cueProperty"));
    figures_.set(*cue_);
    part_.show(cue_->equip(slot_), rtAgent);
    updateHints();
    listen();
}

void Layer_cueSystem::remove() {
    cueShow_.reset(); // its clips call back
    CueLayer::remove();
}

void Layer_cueSystem::listen() {
    onTap("btn_cueSystem_equip_change", [this] { evChangeEquip(slot_); });
    onTap("btn_cueSystem", [this] { leaveShow([this] { evLeaveShow(); }); });
    onTap("btn_cueSystem_unit_firmDesc", [this] {
        analysismanager::log("cueBox_firmInfoBtnClick");
        stand<Dialog_cueInfo>(*cue_);
    });
    rtAgent.listen(the<Net_equip>().evNewEquip, [this](const std::string&) { updateHints(); });
    listeners_ += cueShow_->evOpen.add([this](int slot) { part_.show(cue_->equip(slot), rtAgent); });
}

void Layer_cueSystem::makeButtons() {
    SwitchGroup::Switches switches;
    symbols.list("hor_cueSystem_slt_equip_btn")
        .createList(
            [&](UIBase& place, int slot) {
                auto& button = buttons_.emplace_back(own<EquipBtn>(rtAgent, place, slot, cue_->equip(slot)));
                switches.emplace_back(std::to_string(slot), &button->toggle());
                return button.get();
            },
            Cue::slots);
    slots_ = std::make_unique<SwitchGroup>(std::move(switches));
    slots_->select(std::to_string(slot_));
    listeners_ += slots_->evSelected.add([this](const std::string& slot) { choose(std::stoi(slot)); });
}

void Layer_cueSystem::showLogos() {
    stars_ = own<Widget_generalStars>(rtAgent, symbols["cont_cueSystem_unit_starCueLogoSmall"]);
    stars_->setValue(cue_->quality);
    symbols.label("txt_cueSystem_cueCopyright").setText(cue_->data.copyright);
    for (UIBase* place : {&symbols["cont_cueSystem_cueLogo_s"], &logo_->symbols["cont_cue_logo"]})
        cue_->createLogo(*place->getNode(), rtAgent);
    for (UIBase* place : {&symbols["cont_cueSystem_cueType_s"], &logo_->symbols["cont_cue_name"]})
        cue_->createLogoText(*place->getNode(), rtAgent);
}

void Layer_cueSystem::choose(int slot) {
    if (std::exchange(slot_, slot) == slot) return;
    part_.show(cue_->equip(slot), rtAgent);
    cueShow_->lookAt(slot, true);
    updateHints();
}

// That a better part lies ready, at its slot and, for the chosen one, at the button that changes it.
void Layer_cueSystem::updateHints() {
    const std::set<int> ready = cue_->checkCanEquipNew();
    for (int slot = 1; slot <= Cue::slots; ++slot)
        buttons_[slot - 1]->showNewEquipAction(ready.contains(slot));
    changeHint_.reset();
    if (!ready.contains(slot_)) return;
    changeHint_ = own<Action_guideCueEquip>(symbols["cont_cueSystem_equip_change_act_cue_equipFX"]);
    changeHint_->showTips();
}

void Layer_cueSystem::enter(Done done) {
    symbols["layer_cueSystem"].show();
    transition::fadeIn(rtAgent, symbols["area_cueSystem_os"], fadeTime);
    play("cueShow_decomp", {});
    cueShow_->lookAt(slot_, true, std::move(done));
}

void Layer_cueSystem::leave(Done done) {
    transition::fadeOut(rtAgent, symbols["area_cueSystem_os"], fadeTime);
    play("cueShow_comp", [this] { symbols["nod_cueSystem_brand"].hide(); });
    cueShow_->lookAt(slot_, false, [this, done = std::move(done)] {
        symbols["layer_cueSystem"].hide();
        if (done) done();
    });
}

void Layer_cueSystem::wearEquip(int slot, Done done) {
    const Equip& part = cue_->equip(slot);
    buttons_[slot - 1]->updateEquip(part);
    updateHints();
    part_.show(cue_->equip(slot_), rtAgent);
    figures_.set(*cue_); // advancing counts from here
    // Ferrule and tip are changed outside the picture, if one sees them now.
    if (slot >= ferrule && cueShow_->isStill())
        return cueShow_->moveOutCuePart(slot, [=, this, &part] {
            cueShow_->changeEquip(slot, part);
            cueShow_->moveInCuePart(slot, done);
        });
    cueShow_->lookAt(slot, false, [=, this, &part] {
        cueShow_->changeEquip(slot, part);
        cueShow_->lookAt(slot, true, done);
    });
}

void Layer_cueSystem::enterShow(Done turned, Done done) {
    lock_ = InputLock(rtAgent);
    symbols["btn_cueSystem"].show();
    figures_.set(*cue_);
    async::series(rtAgent,
                  {[this](Callback next) { cueShow_->lookAt(1, false, next); },
                   [this, turned](Callback next) {
                       if (turned) turned();
                       play("cueShow_comp", next);
                   },
                   [this](Callback next) {
                       symbols["nod_cueSystem_brand"].hide(); // it has faded, and would still take taps
                       next();
                   },
                   [this](Callback next) { cueShow_->cueRotateIn(next); },
                   [this](Callback next) {
                       logo_->play("act_cueLogo_in");
                       play("cueShow_property_show", next);
                       lock_.release();
                   }},
                  std::move(done));
}

void Layer_cueSystem::enterCombine() {
    lock_ = InputLock(rtAgent);
    symbols["btn_cueSystem"].show();
    play("cueShow_comp", [this] { symbols["nod_cueSystem_brand"].hide(); });
    async::series(rtAgent,
                  {[this](Callback next) { cueShow_->lookAt(1, false, next); },
                   [this](Callback next) { cueShow_->cueRotateIn(next); },
                   [this](Callback next) {
                       burst_->play("act_cueLevelupFX");
                       play("cueShow_property_show", next);
                   },
                   [this](Callback next) {
                       wave::changeBgColor(rtAgent, cue_->quality);
                       words_->play("act_levelupfont_appear");
                       logo_->play("act_cueLogo_in");
                       celebrated_ = true;
                       figures_.changeNumeric(rtAgent, *cue_, figurePause, next);
                   }},
                  [this] {
                      stars_->setValue(cue_->quality);
                      lock_.release();
                  });
}

void Layer_cueSystem::leaveShow(Done turned, Done done) {
    lock_ = InputLock(rtAgent);
    symbols["btn_cueSystem"].hide();
    symbols["nod_cueSystem_brand"].show();
    async::series(rtAgent,
                  {[this](Callback next) { logo_->timeline().waitFinish(next); }, // it may still come in
                   [this](Callback next) {
                       if (std::exchange(celebrated_, false))
                           words_->play("act_levelupfont_disappear", next);
                       else
                           next();
                   },
                   [this](Callback next) {
                       play("cueShow_property_unshow", {});
                       logo_->play("act_cueLogo_out");
                       cueShow_->cueRotateOut(next);
                   },
                   [this, turned](Callback next) {
                       lock_.release();
                       if (turned) turned();
                       updateHints();
                       play("cueShow_decomp", {});
                       cueShow_->lookAt(slot_, true, next);
                   }},
                  std::move(done));
}
