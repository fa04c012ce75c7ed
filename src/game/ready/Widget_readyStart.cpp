#include "game/ready/Widget_readyStart.h"

Widget_readyStart::Widget_readyStart(RtAgent& owner, UIBase& father)
    : GameWidget(owner, "unit_readyStart", father),
      countFormat_(symbols.label("txt_readyStart_ol_num_text").getText()) {
    setIsHaveOLNum(false); // until it is known
    listeners_ += selectors.listen("btn_readyStart_start_evTapped", [this] { evStart(); });
    listeners_ += selectors.listen("swh_readyStart_info_evOff", [this] { evInfo(); });
    listeners_ += selectors.listen("swh_readyStart_info_evOn", [this] { evBack(); });
}

void Widget_readyStart::hideInfo() {
    symbols["swh_readyStart_info"].hide();
    symbols["btn_readyStart_start"].setPosition(root().getSize().w / 2, {});
}

void Widget_readyStart::setIsHaveOLNum(bool on) {
    symbols["spi_readyStart_ol_num_icon"].setVisible(on);
}

void Widget_readyStart::setClubCountOL(int count) {
    symbols.label("txt_readyStart_ol_num_text").setText(fill(countFormat_, {count}));
    setIsHaveOLNum(true);
}

ui::TouchNodePtr Widget_readyStart::getNodeUI(std::string_view name) const {
    UIBase* control = symbols.find(name);
    return control ? control->touchNode() : nullptr;
}
