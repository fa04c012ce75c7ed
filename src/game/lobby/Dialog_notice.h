#pragma once

#include <optional>
#include <string>
#include <vector>

#include "shell/GameDialog.h"
#include "shell/GameWidget.h"
#include "toolkit/gameui/SwitchGroup.h"

// The title of a notice.
class Widget_notice : public GameWidget {
public:
    Widget_notice(RtAgent& owner, UIBase& father, const std::string& title);
    gameui::Toggle& getSwitch() const { return symbols.toggle("ckb_notice"); }
};

// The notice board. What the notices say stands in its layout.
class Dialog_notice : public GameDialog {
public:
    Dialog_notice();

private:
    std::vector<Own<Widget_notice>> titles_;
    std::optional<SwitchGroup> tabs_;
};
