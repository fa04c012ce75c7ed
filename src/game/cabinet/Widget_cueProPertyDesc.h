#pragma once

#include <functional>
#include <vector>

#include "game/cue/Cue.h"
#include "shell/GameAction.h"
#include "shell/GameWidget.h"

// One stat of a cue: its name and its number, which counts to a new value and then says by how much it rose.
class CuePropertySlt : public GameWidget {
public:
    using Done = std::function<void()>;
    CuePropertySlt(RtAgent& owner, UIBase& father);

    void setInfo(const std::string& title, double value); // at once
    void changeNumeric(double value, double time, Done done = {});
    void setNumericUpgrade(Done done = {});
    bool shows(double value) const; // three decimals count
    std::string getValue() const { return symbols.label("fnt_cueProperty_num").getText(); }

private:
    Own<GameAction> change_;
    double value_ = 0, before_ = 0;
    Timer count_;
};

// The ten stat rows of a cue, each in its place of a list.
class StatRows {
public:
    void make(RtAgent& owner, gameui::ListViewPanel2& list);
    void set(const Cue& cue);
    // What differs counts up, one row after another: `pause` seconds until its rise is named, and as many
    // until the next.
    void changeNumeric(RtAgent& agent, const Cue& cue, double pause, std::function<void()> done = {});

private:
    std::vector<Own<CuePropertySlt>> rows_;
};

class Widget_cueProPertyDesc : public GameWidget {
public:
    Widget_cueProPertyDesc(RtAgent& owner, UIBase& father) : GameWidget(owner, "unit_cueDesc_1", father) {}

    void initInfo(const Cue& cue); // makes the rows
    void setInfo(const Cue& cue) { rows_.set(cue); }
    void changeNumeric(const Cue& cue, std::function<void()> done = {});

private:
    StatRows rows_;
};
