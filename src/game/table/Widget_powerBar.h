#pragma once

#include <optional>
#include <string>

#include "game/table/Action_cue.h"
#include "shell/GameWidget.h"
#include "toolkit/ui/FreePress.h"

// Which edge of the screen a bar stands at.
enum class Side { left, right };

// How a bar at the edge comes, goes, and waits while somebody else plays: the wheel away, the power bar
// dimmed, since it shows the power of their shots.
class BarAction {
public:
    BarAction(const std::string& layoutKey, const std::string& clips, const gameui::Symbols& symbols,
              Side side);
    void showBar() { go(Pose::shown); }
    void hideBar() { go(Pose::away); }
    void waitBar() { go(Pose::waiting); }

private:
    enum class Pose { away, waiting, shown };
    void go(Pose pose);
    Own<GameAction> action_;
    std::string clips_;
    Pose pose_ = Pose::away;
};

// The player pulls the cue down the bar and lets go: the further, the harder the shot.
class Widget_powerBar : public GameWidget {
public:
    Widget_powerBar(RtAgent& owner, UIBase& father, Side side);

    Event<int> evTouchDown, evTouching, evTouchUp; // the force; 0 at the release: no shot

    void setSystem(std::string name) { system_ = std::move(name); } // the mode, for the change of cue
    void setVipShow(bool vip);
    void setChangeCueBtnState(bool on);
    void setCue(const CuePictures& pictures);
    int getForce() const { return force_; }
    void updateView(double force);
    void setIsCanForce(bool on);
    bool getIsCanForce() const { return isCanForce_; }
    void show() { barAction.showBar(); }
    void hide() { barAction.hideBar(); }

    BarAction barAction;
    // Points at the bar in the first lesson.
    void arrowShow();
    void arrowHide();

private:
    int forceAt(const ui::TouchEvent& finger) const;
    double yOf(const ui::TouchEvent& finger) const;

    ui::FreePress press_;
    Own<GameAction> guide_;
    int force_ = 0;
    std::optional<int> told_;
    double start_ = 0, home_; // of the finger, of the cue's picture
    bool isCanForce_ = false;
    std::string system_;
};
