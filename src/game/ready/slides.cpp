#include "game/ready/slides.h"

#include "shell/Dialog_pushTips.h"
#include "shell/GameScene.h"
#include "shell/aniCacher.h"

namespace {
constexpr const char* matchingPanel = "CSD_matching"; // of the ready screens
}

Action_generalCitySelect::Action_generalCitySelect(const gameui::Symbols& screen)
    : GameAction("layer_citySelect", screen) {}

void Action_generalCitySelect::up(std::function<void()> done) {
    play("citySelect_up", std::move(done));
}

void Action_generalCitySelect::down(std::function<void()> done) {
    play("citySelect_down", std::move(done));
}

Action_generalMatch::Action_generalMatch(const gameui::Symbols& screen)
    : GameAction("layer_matching", screen) {}

void Action_generalMatch::slide(const char* clip, std::function<void()> done) {
    sliding_ = InputLock(rtAgent);
    play(clip, [this, done = std::move(done)] {
        sliding_.release();
        if (done) done();
    });
}

void Action_generalMatch::up(std::function<void()> done) {
    endToast();
    symbols[matchingPanel].show();
    slide("matching_up", std::move(done));
}

void Action_generalMatch::down(std::function<void()> done) {
    if (chips_) chips_->remove();
    symbols["spi_matching_chip"].show();
    slide("matching_down", [this, done = std::move(done)] {
        symbols[matchingPanel].hide();
        if (done) done();
    });
}

void Action_generalMatch::chipsStart() {
    symbols["spi_matching_chip"].hide();
    if (chips_) chips_->remove();
    chips_ = newSpriteWith(
        *symbols["nod_matching_chip_act"].getNode(), rtAgent,
        aniCacher::getAni(GameScene::getPlistUri("ani_matching_chips"), 50, Grouping::byName), "matching");
}
