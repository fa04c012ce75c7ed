#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/friends/Net_friend.h"
#include "host/Pictures.h"
#include "host/TextField.h"
#include "shell/GameDialog.h"
#include "shell/GameWidget.h"
#include "toolkit/gameui/SwitchGroup.h"

// Somebody to chat with, and how many lines wait.
class Widget_chatFriend : public GameWidget {
public:
    Widget_chatFriend(RtAgent& owner, UIBase& father, const Friend& partner, bool isCurrent);
    void setNewNum(int lines);
    gameui::Toggle& getSwitch() const { return symbols.toggle("ckb_friendList"); }
};

// A line of a chat, as high as its text.
class Widget_chatText : public GameWidget {
public:
    Widget_chatText(RtAgent& owner, UIBase& father, const Friend::Line& line);
    Size getSize() const override;
};

// The chat with friends, above whatever screen it was opened from. Nobody holds it:
//     stand<Dialog_chatFriend>(partner);
class Dialog_chatFriend : public GameDialog {
public:
    explicit Dialog_chatFriend(const Friend& partner = {}); // without one: the first who has written
    void remove() override;

private:
    void showPartner();
    void showPartners();
    void switchTo(const std::string& uid);
    void heard(const std::string& uid);
    void send();
    void dialogHide();

    Friend partner_;
    std::shared_ptr<Picture> head_;
    std::vector<Own<Widget_chatFriend>> partners_;
    std::vector<Own<Widget_chatText>> lines_;
    std::optional<SwitchGroup> group_;
    Own<TextField> field_;
    bool looking_ = false;
};
