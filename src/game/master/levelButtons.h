#pragma once

#include <memory>
#include <string>

#include "host/Pictures.h"
#include "shell/GameAction.h"
#include "shell/GameWidget.h"

// Shows which level is chosen, for as long as it lives.
class Action_levelSelectFX : public GameAction {
public:
    Action_levelSelectFX(UIBase& father, int city, const std::string& kind); // "small" or "big"
};

// One of the 21 levels of a city. It is made once and dressed anew for each city.
class LevelButton : public GameWidget {
public:
    struct State {
        int city = 1, stars = 0;
        bool locked = false, perfect = false;
    };
    void setState(const State& state); // not chosen
    void setSelected();
    void setNormal() { chosen_.reset(); }

    Event<int> evSelected; // the level

protected:
    struct Names {
        const char *layout, *kind, *picture; // the picture's name goes on with the city's number
        const char *place, *title, *fx, *stars, *button;
    };
    LevelButton(RtAgent& owner, UIBase& father, int level, const Names& names);

private:
    const Names names_;
    int city_ = 0;
    std::shared_ptr<::Sprite> picture_;
    Own<Action_levelSelectFX> chosen_;
};

class Widget_levelSmall : public LevelButton {
public:
    Widget_levelSmall(RtAgent& owner, UIBase& father, int level);
};

// The exams at the end.
class Widget_levelBig : public LevelButton {
public:
    static constexpr int first = 19;
    Widget_levelBig(RtAgent& owner, UIBase& father, int level);
};
