#pragma once

#include <string>
#include <utility>
#include <vector>

#include "toolkit/gameui/Toggle.h"

// A row of switches of which one is on, such as the tabs of a screen.
class SwitchGroup {
public:
    enum class Rule { one, oneOrNone }; // with the second, a tap on the one that is on turns it off
    using Switches = std::vector<std::pair<std::string, gameui::Toggle*>>; // by key
    explicit SwitchGroup(Switches switches, Rule rule = Rule::one);

    const std::string& selected() const { return selected_; } // empty before the first selection
    void select(const std::string& key);
    void clearSelection();
    void removeSwicth();

    Event<const std::string&> evClearSelected; // the key before, ahead of the change
    Event<const std::string&> evSelected;
    Event<const std::string&> evAllCleared; // the key that was the last

private:
    void showSelection();

    Switches switches_;
    const Rule rule_;
    std::string selected_;
    bool isSetSelected_ = false; // the switches follow the selection
    Listeners listeners_;
};
