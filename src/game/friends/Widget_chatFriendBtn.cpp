#include "game/friends/Widget_chatFriendBtn.h"

#include "game/friends/Dialog_chatFriend.h"
#include "shell/standing.h"
#include "toolkit/gameui/Button.h"

Widget_chatFriendBtn::Widget_chatFriendBtn(RtAgent& owner, UIBase& father)
    : GameWidget(owner, "unit_friendbtn", father) {
    Net_friend& net = the<Net_friend>();
    showNews();
    rtAgent.listen(net.evChat, [this](const std::string&) { showNews(); });
    rtAgent.listen(net.evlookMsg, [this](bool looks) {
        isLooking_ = looks;
        showNews();
    });
    listeners_ += selectors.listen("btn_friendbtn_evTapped", [] {
        if (the<Net_friend>().getIsNewMsg()) stand<Dialog_chatFriend>();
    });
}

void Widget_chatFriendBtn::showNews() {
    const bool any = !isLooking_ && the<Net_friend>().hasUnread();
    for (const char* mark : {"spi_friendbtn_h", "spi_friendbtn_pop"}) symbols[mark].setVisible(any);
    symbols.button("btn_friendbtn").setEnabled(the<Net_friend>().getIsNewMsg());
}
