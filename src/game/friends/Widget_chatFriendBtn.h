#pragma once

#include "shell/GameWidget.h"

// The chat button of every title bar. It lights up when a friend has written, and opens the chat from then
// on.
class Widget_chatFriendBtn : public GameWidget {
public:
    Widget_chatFriendBtn(RtAgent& owner, UIBase& father);

private:
    void setNews(bool any);
    bool isLooking_ = false; // the chat is open
};
