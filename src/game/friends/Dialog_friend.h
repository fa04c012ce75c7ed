#pragma once

#include <string>
#include <vector>

#include "game/friends/Net_friend.h"
#include "host/TextField.h"
#include "shell/Dialog_frameIcon.h"
#include "shell/GameWidget.h"

// A friend, or somebody who would like to be one.
class Widget_friend : public GameWidget {
public:
    Widget_friend(RtAgent& owner, UIBase& father, const Friend& info);
    void deleteFriendState(bool deletes); // a friend's row shows how to delete them

    Event<> evApplyAgree, evApplyRefuse, evDelete, evLookInfo, evChat;

private:
    const bool isApplication_;
};

// The friends and their whereabouts.
class Dialog_friend : public GameDialog {
public:
    Dialog_friend();
    void remove() override;

private:
    void showList(const FriendList& list);
    void listenTo(Widget_friend& row, const Friend& info);
    void showCard(const Record& player);
    void askDelete(const Friend& info);
    void setDeleteMode(bool on);
    void add(const std::string& nickname = {});

    std::vector<Own<Widget_friend>> rows_;
    Timer refresh_;
    Own<Dialog_frameIcon> confirm_;
    std::string lastPlayer_; // the last opponent's name
    bool wasAlone_ = false;  // there has been none
};

// Asks for somebody's friendship by their name.
class Dialog_friendAdd : public GameDialog {
public:
    explicit Dialog_friendAdd(std::string nickname = {});
    void remove() override;

private:
    void submit();
    void dialogHide();

    const std::string nickname_;
    Own<TextField> field_;
};
