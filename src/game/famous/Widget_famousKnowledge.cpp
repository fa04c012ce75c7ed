#include "game/famous/Widget_famousKnowledge.h"

#include "game/famous/Config_knowledge.h"
#include "game/famous/famousPictures.h"
#include "toolkit/effects/ParticleEmitter.h"
#include "toolkit/effects/transition.h"

namespace {
constexpr Point closed{52, 52}, opened{312, 320};
constexpr double growTime = 0.2, readTime = 5;
constexpr double textWidth = 280;
} // namespace

void Action_famousKnowledge::resize(Point from, Point to, std::function<void()> done) {
    resizing_.cancel();
    auto set = [this](Point size) { symbols["s9_famousReadyTips_bg"].setSize(size.x, size.y); };
    resizing_ = transition::change(rtAgent, growTime, from, to, set, std::move(done));
}

void Action_famousKnowledge::knowledgeShow(std::function<void()> done) {
    lock_ = InputLock(rtAgent);
    resize(closed, opened, [this, done = std::move(done)] {
        play("unit_famousReadyTips_in", [this, done] {
            lock_.release();
            if (done) done();
        });
    });
}

void Action_famousKnowledge::knowledgeHide(std::function<void()> done) {
    lock_ = InputLock(rtAgent);
    resizing_.cancel();
    play("unit_famousReadyTips_out", [this, done = std::move(done)] {
        resize(opened, closed, [this, done] {
            lock_.release();
            if (done) done();
        });
    });
}

Widget_famousKnowledge::Widget_famousKnowledge(RtAgent& owner, UIBase& father)
    : GameWidget(owner, "unit_famousReadyTips", father) {
    const KnowledgeCard* card = Config_knowledge::getOneRdmData();
    if (!card) root().hide();
    action_ = own<Action_famousKnowledge>("unit_famousReadyTips", symbols);
    wheel_ = famousPictures::newTimeWheel(symbols["cont_famousReadyTips_timebar"]);
    UIBase& chip = symbols["cont_famousReadyTips_ani_target"];
    glow_ = own<Action_rewardIcon>(chip);
    famousPictures::newTarget(chip, "chip_wait");
    if (card) {
        card->icon.create(*symbols["cont_famousReadyTips_img"].getNode(), rtAgent);
        symbols.label("txt_famousReadyTips_title").setText(card->name);
        symbols.label("txt_famousReadyTips_desc").setMaxWidth(textWidth);
        symbols.label("txt_famousReadyTips_desc").setText(card->desc);
    }
    for (const char* button : {"btn_famousReadyTips_evTapped", "btn_famousReadyTips_get_chip_evTapped"})
        listeners_ += selectors.listen(button, [this] { isShowOrHide(); });
    shine();
}

void Widget_famousKnowledge::setGetState(bool got) {
    got_ = got;
    shine();
}

void Widget_famousKnowledge::shine() {
    open_ || got_ ? glow_->stopRepeat() : glow_->playRepeat();
}

void Widget_famousKnowledge::isShowOrHide() {
    if (open_) return closeKnowLedge();
    open_ = true;
    action_->knowledgeShow();
    if (!got_) read();
    shine();
    evTips();
}

void Widget_famousKnowledge::closeKnowLedge() {
    if (!std::exchange(open_, false)) return;
    reading_.cancel();
    wheel_->setValue(0);
    action_->knowledgeHide([this] { shine(); });
}

void Widget_famousKnowledge::read() {
    auto show = [this](double part) { wheel_->setValue(part); };
    reading_ = transition::timePeriod(rtAgent, readTime, show, [this] {
        burst();
        wheel_->setValue(0);
        evGet();
    });
}

void Widget_famousKnowledge::burst() {
    for (const char* shower : {"chips_spread", "star_spread"})
        symbols["nod_famousReadyTips_act_generalFx"].getNode()->add<ParticleEmitter>(
            std::string("res://ani/asset/general/ptc/") + shower + ".plist", rtAgent,
            ParticleOptions{.inEmitter = true});
}
