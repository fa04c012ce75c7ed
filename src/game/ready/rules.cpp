#include "game/ready/rules.h"

#include "toolkit/gameui/ListViewPanel.h"
#include "toolkit/gameui/gameui.h"

void showRules(const gameui::Symbols& screen, const std::string& panel, const std::string& text) {
    const std::string name = "txt_" + panel + "_desc";
    gameui::Label& label = screen.label(name);
    label.wrap();
    label.setText(text);
    const Size size = label.getSize();
    screen.get<gameui::ListViewPanel>("lpl_" + panel + "_desc")
        .updata("area_" + panel + "_desc", name, size.w, size.h);
}
