#pragma once

#include <string>
#include <string_view>

#include "shell/GameWidget.h"
#include "toolkit/ui/Node.h"

// What starts a match on the ready screens: the start button, the way to the rules and back, and how many
// people play.
class Widget_readyStart : public GameWidget {
public:
    Widget_readyStart(RtAgent& owner, UIBase& father);

    Event<> evStart, evInfo, evBack;

    void hideInfo(); // the start button alone, in the middle
    void setIsHaveOLNum(bool on);
    void setClubCountOL(int count);
    // For the exceptions of a lock of all input; nothing when the panel has no such control.
    ui::TouchNodePtr getNodeUI(std::string_view name) const;

private:
    std::string countFormat_;
};
