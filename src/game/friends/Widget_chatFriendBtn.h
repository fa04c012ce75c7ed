#pragma once

#include "shell/GameWidget.h"

// The chat button of every title bar. It lights up while a friend's line is unread, and opens the chat from
// the first one on.
class Widget_chatFriendBtn : public GameWidget {
public:
    Widget_chatFriendBtn(RtAgent& owner, UIBase& father);

private:
    void showNews();
    bool isLooking_ = false; // the chat is open
};
