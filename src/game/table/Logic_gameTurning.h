#pragma once

#include <functional>
#include <optional>
#include <string>

#include "host/Own.h"
#include "shell/GameAction.h"
#include "shell/InputLock.h"
#include "toolkit/ui/FreePress.h"

// Where the tip meets the cue ball: x to the right, y down, ONE at the edge.
struct Spin {
    int x = 0, y = 0;
    bool operator==(const Spin&) const = default;
};

// The panel on which the player chooses it: a touch or drag on a large cue ball, which closes at the release.
class Logic_gameTurning : public Removable {
public:
    Logic_gameTurning(RtAgent& owner, const gameui::Symbols& symbols);
    void remove() override { agent_.remove(); }

    Event<Spin> evTouchDown, evTouching, evTouchUp;

    Spin getSpin() const { return spin_; }
    void updateView(Spin spin);
    void setIsCanTurning(bool on);
    bool getIsCanTurning() const { return isCanTurning_; }
    void setSystem(std::string name) { system_ = std::move(name); } // the mode, for analytics
    // A lesson may ask for a straight top spin (1) or back spin (2); 3 takes none.
    void setValidArea(int area = 0) { validArea_ = area; }
    int getValidArea() const { return validArea_; }
    // What the player asks for brings a lock, which holds until the panel has come or gone.
    void show(InputLock untilOpen = {});
    void hide(InputLock untilClosed = {});

private:
    Point local(const ui::TouchEvent& finger) const;
    static Spin spinAt(Point point);
    bool accepts(Point point) const;
    void down(Point at);
    void up(Point at);
    void fly(Point to, std::function<void()> done);

    RtAgent agent_;
    gameui::Symbols symbols_;
    Own<GameAction> action_;
    ui::FreePress press_;
    Point outside_, home_; // of the panel
    Spin spin_;
    std::optional<Spin> told_;
    bool isCanTurning_ = false, isOpen_ = false, isOutside_ = false;
    Timer flight_;
    InputLock lock_;
    int validArea_ = 0;
    std::string system_;
};
