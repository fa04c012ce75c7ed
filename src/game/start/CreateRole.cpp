#include "game/start/CreateRole.h"

#include "game/cue/Net_cue.h"
#include "game/profile/Config_talk.h"
#include "game/profile/UserInfo.h"
#include "game/start/FirstLoading.h"
#include "session/analysismanager.h"
#include "shell/GameAudio.h"
#include "toolkit/core/async.h"

namespace {

constexpr int lastStep = 3;

using analysismanager::log;

} // namespace

CreateRole::CreateRole(RtAgent& logic) : ScreenModule(logic), cues_(Cue::getInitialCueIDList()) {
    listen();
    scene_->initCitys();
    scene_->initCues(Cue::getCueByID(cues_.at(cue_)));
    scene_->initEquipBtn();
    scene_->stepBtnShowOrHide(step_);
    analysismanager::onScreen("screen_createRole01");
}

void CreateRole::listen() {
    listeners_ += scene_->evLast.add([this] { goToStep(step_ - 1); });
    listeners_ += scene_->evNext.add([this] { goToStep(step_ + 1); });
    listeners_ += scene_->evTalkPack.add([this](const std::string& talkPack) {
        log("createRole_slideTalk");
        talkPack_ = talkPack;
    });
    listeners_ += scene_->evTalk.add([this](const std::string& talkPack) {
        log("createRole_tryTalk");
        playSample(talkPack);
    });
    listeners_ += scene_->evNextCue.add([this] { showCue(1); });
    listeners_ += scene_->evLastCue.add([this] { showCue(-1); });
    listeners_ += scene_->evSeeEquip.add([](const Equip& part) { stand<Dialog_equipDesc>(part); });
    listeners_ += scene_->evEnter.add([this] {
        log("createRole_clickCueEquip");
        confirm();
    });
}

void CreateRole::goToStep(int step) {
    if (step < 1 || step > lastStep) return;
    scene_->changeStep(std::exchange(step_, step), step, [this, step] { scene_->stepBtnShowOrHide(step); });
    analysismanager::onScreen("screen_createRole0" + std::to_string(step));
}

void CreateRole::showCue(int difference) {
    log("createRole_slideCue");
    const size_t before = cue_;
    cue_ = (cue_ + cues_.size() + difference) % cues_.size();
    scene_->changeCue(Cue::getCueByID(cues_[cue_]));
    scene_->changeDotPos(static_cast<int>(cue_) - static_cast<int>(before));
}

void CreateRole::playSample(const std::string& talkPack) {
    if (std::exchange(tried_, talkPack) != talkPack) sample_ = 0;
    const auto& lines = Config_talk::getTalkPackData(talkPack).talkData;
    if (lines.empty()) return;
    the<GameAudio>().playMusicOnce(rtAgent, Config_talk::getSoundData(lines[sample_]).sound);
    sample_ = (sample_ + 1) % lines.size();
}

// Whatever is refused, the player stays and may confirm again.
void CreateRole::confirm() {
    if (std::exchange(confirming_, true)) return;
    const std::string cue = cues_[cue_], talkPack = talkPack_;
    async::series(rtAgent,
                  {[cue](Callback done) { the<UserInfo>().setInitialCue(cue, done); },
                   [cue](Callback done) {
                       log("createRole_chooseCueSuc", cue);
                       the<Net_cue>().forgetOwned(); // it takes the place of one chosen before
                       the<Net_cue>().updateCueList(done);
                   },
                   [talkPack](Callback done) { the<UserInfo>().setInitialTalkPack(talkPack, done); }},
                  [this, talkPack](const std::string& error) {
                      confirming_ = false;
                      if (!error.empty()) return;
                      log("createRole_chooseTalkPackSuc", talkPack);
                      leaveFor(FirstLoading::route());
                  });
}

Dialog_equipDesc::Dialog_equipDesc(const Equip& part) : GameDialog("pop_equipDesc") {
    symbols.label("txt_equipDesc_name").setText(part.name);
    symbols.label("txt_equipDesc_desc").wrap();
    symbols.label("txt_equipDesc_desc").setText(part.desc);
    part.icon.create(*symbols["cont_equipDesc_equip_icon"].getNode(), rtAgent);
    listeners_ += selectors.listen("btn_equipDesc_cancel_evTapped", [this] { leave("pop_equipDesc_out"); });
    appear("pop_equipDesc_in");
}
