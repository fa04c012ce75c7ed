#pragma once

#include <array>
#include <set>
#include <string>

#include "shell/GameAction.h"
#include "shell/GameWidget.h"

// One lamp with its name.
class Action_guideLight : public GameAction {
public:
    Action_guideLight(UIBase& father, int index);
    void ready() { play("masterLight_ready"); }
    void lightOn(bool isGood);
    void lightOff(); // nothing while it is dark

private:
    std::string color_;
};

// Three lamps in the title bar, which judge a shot one after another: its aim, its force, its spin.
class Widget_guideLightBg : public GameWidget {
public:
    Widget_guideLightBg(RtAgent& owner, UIBase& father);

    void initGuideLight();
    void resetGuideLight();
    using Verdict = std::array<bool, 3>;
    void show(const Verdict& isGood);

private:
    std::array<Own<Action_guideLight>, 3> lightGroups;
};

// The four steps of the coach's lesson.
class Widget_guideMasterStep : public GameWidget {
public:
    Widget_guideMasterStep(RtAgent& owner, UIBase& father)
        : GameWidget(owner, "unit_guide_checkpoint", father) {}
    // Those before it are done, but for the missed ones; 5: all of them.
    void showStepColor(int current, const std::set<int>& missed = {});
};
