#pragma once

#include <array>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "game/table/Action_halo.h"
#include "host/Own.h"
#include "host/Pictures.h"
#include "shell/GameAction.h"

// What a lesson draws on the table, to show what is asked for.

// Marks on the pockets: crosses where the present step wants no ball, and elsewhere the balls that it wants.
class Logic_gameNoBag : public Removable {
public:
    Logic_gameNoBag(RtAgent& owner, UIBase& father);
    void remove() override { agent_.remove(); }

    using PotList = std::map<int, int>; // balls of the step, and the pockets for them
    void initNoShow(const PotList& step);
    void resetNoShow(const PotList& step); // the next one
    void testInErrorBag(int pocket);       // a ball has dropped there
    void arrived(int ball);                // in its own pocket

private:
    void setStep(const PotList& step);
    void appear(int pocket);

    RtAgent agent_;
    std::array<Own<GameAction>, 6> marks_;          // by pocket
    std::map<int, Own<Action_centerPoint>> wanted_; // by ball
    UIBase& father_;
    std::set<int> forbidden_;
};

// A rail lights up where the cue ball has hit it.
class Logic_gameCushionLight : public Removable {
public:
    Logic_gameCushionLight(RtAgent& owner, const gameui::Symbols& symbols)
        : agent_(owner, "cushion light"), symbols_(symbols) {}
    void remove() override { agent_.remove(); }
    void light(int cushion); // a rail, or a jaw at its end

private:
    RtAgent agent_;
    std::array<Timer, 6> lights_; // by rail
    gameui::Symbols symbols_;
};

// Arrows that follow one another along the way that a ball should take.
class Bezier : public Removable {
public:
    // Segments of 4, 6 or 8 numbers in table space: a line, or a curve with its control points.
    using Path = std::vector<std::vector<double>>;
    Bezier(RtAgent& owner, UIBase& father, const Path& path);
    void remove() override;

    Event<int, double, double> arrowmoving; // its number from 1, its place
    Event<int> arrivetarget;

    // `kind`: "arrowblue" or "arrowyellow"; pixels a second; pixels between two arrows.
    void play(const std::string& kind, int count, double speed, double distance);
    void clear();

private:
    struct Stop {
        double x, y, direction;
    };
    struct Flight;
    void move(Flight& flight, double step);

    RtAgent agent_;
    NodePtr father_, way_;
    std::vector<Stop> points_; // half a pixel apart
    std::vector<Timer> flights_;
};
