#include "game/ready/Widget_itemTips.h"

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
    symbols["s9_itemTips_bg"].setSize(size.w, size.h);
    symbols.label("txt_itemTips_content").setMaxWidth(size.w - 2 * margin);
    symbols.label("txt_itemTips_content").setText(text);
}
