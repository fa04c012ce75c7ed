#include "game/ready/Logic_generalCitys.h"

#include <utility>

#include "toolkit/gameui/gameui.h"

Logic_generalCitys::Logic_generalCitys(const gameui::Symbols& symbols, const gameui::Selectors& selectors)
    : symbols_(symbols) {
    listeners_ += selectors.listen("btn_citySelect_left_evTapped", [this] {
        if (index_ > minCity_) go(-1);
    });
    listeners_ += selectors.listen("btn_citySelect_right_evTapped",
                                   [this] { index_ < maxCity_ ? go(1) : evLocked(maxCity_); });
}

void Logic_generalCitys::remove() {
    listeners_.clear();
    picture_.reset();
}

void Logic_generalCitys::initInfo(int city) {
    index_ = city;
    showCity();
    updateArrows();
}

void Logic_generalCitys::lockCity(int city) {
    index_ = minCity_ = maxCity_ = city;
}

void Logic_generalCitys::go(int step) {
    index_ += step;
    showCity();
    updateArrows();
    (step < 0 ? evLeft : evRight)(index_);
}

// While a picture comes in or leaves, the city may change again: what follows is the one chosen last.
void Logic_generalCitys::showCity() {
    if (!picture_) return enterCity();
    if (!std::exchange(isMoving_, true)) picture_->cityOut([this] { enterCity(); });
}

void Logic_generalCitys::enterCity() {
    isMoving_ = true;
    picture_ = own<Action_generalCitys>(symbols_["cont_citySelect_act_city"], index_);
    picture_->cityIn([this, shown = index_] {
        isMoving_ = false;
        if (index_ != shown) showCity();
    });
}

// By all cities, not by those that are open: a tap on the right one tells that the next is locked.
void Logic_generalCitys::updateArrows() {
    symbols_["btn_citySelect_left"].setVisible(index_ != 1);
    symbols_["btn_citySelect_right"].setVisible(index_ != cities);
}
