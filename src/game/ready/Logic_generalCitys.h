#pragma once

#include "game/ready/Action_generalCitys.h"
#include "host/Event.h"

// Left and right through the seven cities, over the controls of a ready screen.
class Logic_generalCitys : public Removable {
public:
    static constexpr int cities = 7;

    Logic_generalCitys(const gameui::Symbols& symbols, const gameui::Selectors& selectors);
    void remove() override;

    void initInfo(int city); // shows it
    void lockCityRange(int lastCity) { minCity_ = 1, maxCity_ = lastCity; }
    void lockCity(int city); // the only one; what is shown stays
    int getCurCityIndex() const { return index_; }

    Event<int> evLeft, evRight; // the new city
    Event<int> evLocked;        // the last one that is open

private:
    void go(int step);
    void showCity();
    void enterCity();
    void updateArrows();

    gameui::Symbols symbols_;
    int index_ = 1, minCity_ = 1, maxCity_ = cities;
    Own<Action_generalCitys> picture_;
    bool isMoving_ = false; // the picture, in or out
    Listeners listeners_;
};
