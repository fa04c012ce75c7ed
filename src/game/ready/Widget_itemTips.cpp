#include "game/ready/Widget_itemTips.h"

#include <algorithm>

#include "toolkit/gameui/Label.h"

Widget_itemTips::Widget_itemTips(RtAgent& owner, UIBase& father, const std::string& text, Size size)
    : GameWidget(owner, "unit_itemTips", father) {
    fillIn(text, size);
}

Widget_itemTips::Widget_itemTips(RtAgent& owner, const std::string& text, Size size)
    : GameWidget(owner, "unit_itemTips") {
    fillIn(text, size);
}

void Widget_itemTips::fillIn(const std::string& text, Size size) {
    constexpr double margin = 16;
    gameui::Label& content = symbols.label("txt_itemTips_content");
    content.setText(text);
    // A text that fits but for the margins widens the bubble; a longer one is wrapped.
    const double line = content.getSize().w;
    const double width = line > size.w ? size.w : std::max(size.w, line + 2 * margin);
    symbols["s9_itemTips_bg"].setSize(width, size.h);
    content.setMaxWidth(width - 2 * margin);
    content.setText(text);
}
