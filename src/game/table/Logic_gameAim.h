#pragma once

#include <optional>
#include <vector>

#include "game/table/game_numerica.h"
#include "host/Own.h"
#include "physics/Table.h"
#include "toolkit/gameui/Symbols.h"
#include "toolkit/ui/FreePress.h"

// Evens out the points of a finger: nothing at first, then the mean of the latest.
class FingerFilter {
public:
    void begin(Point at) { points_ = {at}; }
    std::optional<Point> pass(Point at);

private:
    std::vector<Point> points_;
};

// An aim: a direction of length ONE, y up the table.
struct Aim {
    int x = ONE, y = 0;
    bool operator==(const Aim&) const = default;
    static Aim ofRotation(double rotation); // as seen on the screen, clockwise
};

// Turns the aim around the cue ball, finer the further the finger is from it, and draws where the shot will
// go.
class Logic_gameAim : public Removable {
public:
    Logic_gameAim(RtAgent& owner, const gameui::Symbols& symbols);
    void remove() override { agent_.remove(); }

    Event<Aim> evTouchDown, evTouching, evTouchUp;

    Aim getAim() const { return aim_; }
    void setIsCanAiming(bool on);
    bool getIsCanAiming() const { return isCanAiming_; }
    // The table has just come: the second tap of a double one was meant for the screen before.
    bool isEntering() const { return entering_.active(); }

    void show();
    void hide();
    void showLine() { showLines(true); }
    void hideLine() { showLines(false); }
    void setLineWidth(double height = 6);
    // What the table model has found out; places in layout space.
    void setAim(Point cueBall, Aim aim, double length);
    void setTarget(Point contact, double angle, double length); // the cue ball at its first contact
    void setObject(Point ball, double angle, double length);
    void setRedPoint(std::optional<double> cut); // degrees: a full hit has one
    void setObjetBallCircle(bool isLegal);
    void setCueAndTargetLine(bool hasTarget);

    // Lets another control turn the aim, by this much of the angle that its finger sweeps around the cue
    // ball.
    struct Factory {
        std::function<void(const ui::TouchEvent&)> touchDownFunc, touchingFunc, touchUpFunc;
    };
    Factory updateAimFactory(double ratio = 1);

private:
    void showLines(bool on);
    void down(Point at);
    void move(Point at);
    void up(Point at);
    Point cueBall() const; // on the screen, in the game's pixels
    // False when the finger has not gone around the ball.
    bool turn(Point to, const std::function<double(double distance)>& gain);
    double gain(double distance) const;
    UIBase& node(const char* name) const;

    RtAgent agent_;
    gameui::Symbols symbols_;
    ui::FreePress press_;
    Timer entering_;
    bool isCanAiming_ = false, tap_ = false;
    const double slideSpeed_;
    const bool click_; // a tap aims at its place
    Aim aim_;
    FingerFilter filter_;
    Point start_, last_;
};
