#pragma once

#include <functional>
#include <string>

#include "shell/GameAction.h"
#include "shell/GameWidget.h"
#include "shell/texts.h"

// What lights up around the level that is to be played.
class Action_levelFX : public GameAction {
public:
    Action_levelFX(UIBase& father, int level);
    void newLevelFX(std::function<void()> done = {}); // it has just been reached
    void selectedFX();
};

// The button of one level. A tap tells the toast that belongs to its state: none while it counts its score.
class Widget_famousLevel : public GameWidget {
public:
    static constexpr const char *selected = "103000", *passed = toasts::levelDone,
                                *locked = toasts::levelsFirst, *counting = "";

    Widget_famousLevel(RtAgent& owner, UIBase& father, int level); // from 1

    void setLevelSate(int currentLevel);
    void setLocked() { enter(locked); }
    void setPassed() { enter(passed); }
    void setSelected();
    void setScored() { enter(counting); }
    void setNewLevel(); // shows that it has just been reached; its state stays
    void setScore(double score = 0);

    Event<int, const std::string&> evSelect; // the level, and the toast

private:
    void enter(const char* state);

    const int level_;
    std::string tipsID_ = locked;
    Own<Action_levelFX> fx_;
};
