#include "game/cabinet/Widget_cueBox.h"

#include <utility>

#include "host/App.h"
#include "host/Texture.h"
#include "shell/publicFuncs.h"

namespace {

constexpr double ringRadius = 30;

std::shared_ptr<ParticleEmitter> emitter(UIBase& place, RtAgent& agent, const std::string& name) {
    return place.getNode()->add<ParticleEmitter>("res://ani/asset/system/cue/ptc/" + name + ".plist", agent,
                                                 ParticleOptions{.inEmitter = true});
}

} // namespace

Widget_cueBox::Widget_cueBox(RtAgent& owner, UIBase& father, Cue::Ptr cue)
    : GameWidget(owner, "slt_cueBox", father) {
    updateCue(std::move(cue));
}

void Widget_cueBox::updateCue(Cue::Ptr cue) {
    if (cue) cue_ = std::move(cue);
    if (image_) image_->remove();
    image_ = cue_->createInBox(*symbols["cont_cueBox_list_image"].getNode(), rtAgent);
    setState(cue_->ownState());
    stars_ = own<Widget_generalStars>(rtAgent, symbols["cont_cueBox_slt_singleStar"]);
    stars_->setDirection(Widget_generalStars::Direction::bottom);
    stars_->setValue(cue_->quality);
    lv_ = cue_->lv;
    setLv(lv_);
    setExp(cue_->needExp() > 0 ? cue_->exp / cue_->needExp() : 0);
}

void Widget_cueBox::setLv(int lv) {
    symbols.label("fnt_cueBox_list_lv_num").setText(lv);
    if (std::exchange(lv_, lv) == lv) return;
    if (!levelUp_)
        levelUp_ = own<GameAction>("act_cueLevelupFX2", symbols["cont_cueBox_ptc_cue_cueLevelUpFX2"]);
    levelUp_->play("act_cueLevelupFX2");
}

void Widget_cueBox::setExp(double part) {
    if (exp_) return exp_->setValue(part);
    exp_ = symbols["cont_cueBox_list_exp_bar"].getNode()->add<WheelProgress>(
        the<Textures>().get("res://ani/asset/system/cue/img/bar_system_cue_exp.png"), part);
    exp_->setScale(ringRadius);
}

void Widget_cueBox::setState(Cue::OwnState state) {
    if (state_) state_->remove();
    const int number = static_cast<int>(state) + 1; // not owned, owned, in use
    state_ = publicFuncs::createOneImgWithPlist(rtAgent, symbols["cont_cueBox_list_state"],
                                                "res://ani/asset/general/spi/general_01.plist",
                                                "img_develop_state_" + std::to_string(number) + ".png");
}

void Widget_cueBox::startGain() {
    if (!glow_) {
        glow_ = own<GameAction>("act_cueboxFX", symbols["cont_cueBox_act_cueboxFX"]);
        expPtc_ = emitter(symbols["cont_cueBox_ptc_cue_cueExpAdd"], rtAgent, "cue_cueExpAdd");
        getChipPtc_ = emitter(symbols["cont_cueBox_ptc_cue_absorbChips"], rtAgent, "cue_absorbChips");
    }
    glow_->show();
    glow_->timeline().repeatAction("act_cueboxFX");
    expPtc_->start();
    getChipPtc_->start();
}

void Widget_cueBox::stopGain() {
    if (!glow_) return;
    glow_->timeline().finish();
    glow_->hide();
    expPtc_->stop();
    getChipPtc_->stop();
}
