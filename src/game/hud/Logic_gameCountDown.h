#pragma once

#include <array>
#include <memory>
#include <string>

#include "host/Own.h"
#include "toolkit/display/ProgressBar.h"
#include "toolkit/display/WheelProgress.h"
#include "toolkit/gameui/Symbols.h"

// What is left of a turn: a bar that runs up one quarter of a circle, along a line and up another one, green,
// orange, then red, and blinks at last.
class Logic_gameCountDown : public Removable {
public:
    // Over three nodes of the screen: `place` and their numbers.
    explicit Logic_gameCountDown(const gameui::Symbols& symbols,
                                 const std::string& place = "cont_menuGame_timebar_");
    void remove() override;

    Event<> evTimeOver;

    void show();                                             // also before the first start: full
    void setCDTime(double seconds = 30) { time_ = seconds; } // a full turn
    void start(double seconds = 30);
    void resetCD(double seconds); // of a turn that is under way
    void cancel() { drain_.cancel(); }
    double getLostTime() const { return lostTime_; } // the seconds left

private:
    void drain(double seconds);
    void draw(double share);
    void setStage(size_t stage);
    void blink(bool toWhite);
    void paint(const Color& color);

    RtAgent agent_;
    std::array<NodePtr, 3> parts_;
    std::shared_ptr<WheelProgress> left_, right_;
    std::shared_ptr<ProgressBar> bar_;
    Timer drain_, fade_, blink_;
    double time_ = 30, lostTime_ = 0;
    size_t colorIdx_ = 0;
};

// The frame around the card of whoever is at the table.
class Logic_gameControl : public Removable {
public:
    Logic_gameControl(RtAgent& owner, const gameui::Symbols& symbols)
        : agent_(owner, "turn"), symbols_(symbols) {}
    void remove() override { agent_.remove(); }

    void initCtl(int player); // the first turn; 0: this player, 1: the opponent
    void changeCtl(int player);

private:
    RtAgent agent_;
    gameui::Symbols symbols_;
};
