#include "game/lobby/Dialog_notice.h"

#include "session/analysismanager.h"

namespace {

constexpr struct {
    const char *title, *panel;
} notices[] = {{"21日先锋测试", "lpl_notice_3"},
               {"Kestova大师赛", "lpl_notice_4"},
               {"声名鹊起一球成名", "lpl_notice_5"}};

} // namespace

Widget_notice::Widget_notice(RtAgent& owner, UIBase& father, const std::string& title)
    : GameWidget(owner, "slt_notice", father) {
    symbols.label("txt_notice_1").setText(title);
}

Dialog_notice::Dialog_notice() : GameDialog("pop_notice") {
    SwitchGroup::Switches switches;
    symbols.list("lpl_notice_left")
        .createList(
            [&](UIBase& cell, int index) {
                const auto& notice = notices[index - 1];
                titles_.push_back(own<Widget_notice>(rtAgent, cell, notice.title));
                switches.emplace_back(notice.panel, &titles_.back()->getSwitch());
                return titles_.back().get();
            },
            static_cast<int>(std::size(notices)));
    tabs_.emplace(std::move(switches));
    listeners_ += tabs_->evSelected.add([this](const std::string& panel) {
        for (const auto& notice : notices) symbols[notice.panel].setVisible(notice.panel == panel);
    });
    tabs_->select(notices[0].panel);
    listeners_ += selectors.listen("btn_notice_close_evTapped", [this] { leave("notice_out"); });
    appear("notice_in");
    analysismanager::onScreen("screen_notice");
}
