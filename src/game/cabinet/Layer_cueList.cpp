#include "game/cabinet/Layer_cueList.h"

#include <cmath>
#include <utility>

#include "game/cue/Net_cue.h"
#include "host/App.h"
#include "shell/publicFuncs.h"
#include "toolkit/effects/transition.h"

namespace {

constexpr double cardSpace = 150, frameFade = 0.2;
constexpr double tapSpeed = 1200, atOnce = 99999; // pixels a second

} // namespace

Layer_cueList::Cues Layer_cueList::allCues() {
    Cues cues;
    for (const std::string& id : Cue::getCueIDList()) cues.push_back(the<Net_cue>().getCueByID(id));
    return cues;
}

Layer_cueList::Layer_cueList(gameui::CCSRoot& place) : CueLayer(place, "layer_cueList") {
    symbols["layer_cueList"].hide();
    for (int quality = 1; quality <= 5; ++quality)
        symbols["spi_cueList_box_edge_" + std::to_string(quality)].hide();
    piecePtc = symbols["cont_cueList_ptc_cue_pieceFly"].getNode()->add<ParticleEmitter>(
        "res://ani/asset/system/cue/ptc/cue_pieceFly.plist", rtAgent, ParticleOptions{.inEmitter = true});
    piecePtc->stop();
}

Layer_cueList& Layer_cueList::withCueList(Cues cues) {
    cues_ = std::move(cues);
    index_ = 1;
    indexOf_.clear();
    for (const Cue::Ptr& cue : cues_) indexOf_[cue->id] = static_cast<int>(indexOf_.size()) + 1;
    return *this;
}

void Layer_cueList::createCueList() {
    UIBase& place = symbols["cont_cueList_slt_cueBox"];
    for (const Cue::Ptr& cue : cues_) {
        auto& box = boxes_.emplace_back(own<Widget_cueBox>(rtAgent, place, cue));
        box->setPosition(cardSpace * static_cast<double>(boxes_.size() - 1), 0);
    }
    symbols["nod_cueList_end"].setPosition(cardSpace * static_cast<double>(boxes_.size() - 1), 0);
    catchScroll();
    for (const char* button : {"btn_cueList_system_equip", "btn_cueList_game_equip"})
        onTap(button, [this] { evUseCue(chosen()); });
    onTap("btn_cueList", [this] { evScreenClose(); });
}

void Layer_cueList::catchScroll() {
    auto settings = std::make_shared<ui::ScrollSettings>();
    settings->rtAgent = &rtAgent;
    settings->friction = 300;
    settings->pinGravity = 1200;
    settings->pinFriction = 1300;
    for (size_t i = 0; i < boxes_.size(); ++i)
        settings->pinlist.push_back(cardSpace * static_cast<double>(i));
    settings->maxValue = settings->pinlist.back();
    settings->maxVelocity = 1500;
    settings->elasticBound = 100;
    NodePtr cards = symbols["cont_cueList_slt_cueBox"].getNode();
    settings->getPosition = [cards] { return -cards->x; };
    settings->setPosition = [cards](double value) { cards->x = -value; };

    publicFuncs::addCut(symbols["cut_cueList"]);
    UIBase& area = symbols["slide_cueList"];
    scroll_ = ui::getOrRegisterNode(rtAgent, *area.getNode());
    scroll_->withShape(ui::Rect(area.getLocalRect())).catchScroll(settings);
    scroll_->catchTap();
    listeners_ += scroll_->evTapped.add([this, cards](DisplayNode&, const ui::Tap& tap) {
        bringHere(cards->screenToLocal({tap.rawx, tap.rawy}).x);
    });
    listeners_ += scroll_->evScroll.add([this](DisplayNode&, double) {
        if (!moving_) moving_ = InputLock(rtAgent);
    });
    listeners_ += scroll_->evScrollPin.add([this](DisplayNode&, int pin) { pin_ = pin; });
    listeners_ += scroll_->evScrollEnd.add([this](DisplayNode&, int page) { rest(page ? page : pin_); });
}

// A tapped card comes into the frame.
void Layer_cueList::bringHere(double x) {
    const int index = static_cast<int>(std::lround(x / cardSpace)) + 1;
    if (scroll_->isScrolling() || index == index_ || index < 1 || index > static_cast<int>(boxes_.size()))
        return;
    moving_ = InputLock(rtAgent);
    scroll_->scrollTo(rtAgent, index, tapSpeed);
}

void Layer_cueList::rest(int pin) {
    pin_ = pin;
    choose(pin);
    moving_.release();
}

void Layer_cueList::updateCueBoxes() {
    for (size_t i = 0; i < boxes_.size(); ++i) boxes_[i]->updateCue(cues_.at(i));
}

void Layer_cueList::hidePieceCount() {
    symbols["s9_cueList_bg_piece_1"].hide();
    symbols["s9_cueList_box_under"].hide();
    symbols["fnt_cueList_piece_num"].hide();
    symbols["s9_cueList_box_up_ingame"].show();
}

void Layer_cueList::setType(Type type) {
    symbols["btn_cueList_system_equip"].setVisible(type == Type::cabinet);
    symbols["btn_cueList"].setVisible(type == Type::match);
}

void Layer_cueList::setEquipBtnState(Cue::OwnState state) {
    symbols.button("btn_cueList_game_equip").setEnabled(state != Cue::OwnState::equiped);
}

void Layer_cueList::choose(std::optional<int> index) {
    index_ = index.value_or(index_);
    showFrame(chosen()->quality);
    evChooseCue(chosen());
}

void Layer_cueList::chooseByCueID(const std::string& cueID) {
    auto found = indexOf_.find(cueID);
    scroll_->scrollTo(rtAgent, found == indexOf_.end() ? 1 : found->second, atOnce);
}

void Layer_cueList::showFrame(int quality) {
    if (frame_ == quality) return;
    auto frame = [this](int number) -> UIBase& {
        return symbols["spi_cueList_box_edge_" + std::to_string(number)];
    };
    auto appear = [this, frame] {
        for (int number = 1; number <= 5; ++number) frame(number).setVisible(number == frame_);
        fading_ = transition::fadeIn(rtAgent, frame(frame_), frameFade);
    };
    fading_.cancel();
    if (const int before = std::exchange(frame_, quality))
        fading_ = transition::fadeOut(rtAgent, frame(before), frameFade, appear);
    else
        appear();
}

void Layer_cueList::enter(Done done) {
    symbols["layer_cueList"].show();
    lock();
    play("cueList_in", [this, done = std::move(done)] {
        unlock();
        if (done) done();
    });
}

void Layer_cueList::leave(Done done) {
    lock();
    play("cueList_out", std::move(done));
}
