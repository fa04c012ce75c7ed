#pragma once

#include <functional>
#include <memory>

#include "game/card/Widget_playerDesc.h"
#include "game/profile/UserInfo.h"
#include "shell/GameDialog.h"

// What the player's own card and those of others share: who it is, and the panels beside that.
class PlayerCard : public GameDialog {
public:
    Event<> evLeave; // it begins to go

protected:
    PlayerCard();

    void setInfo(const UserInfo::BaseInfo& player);
    void setVip(bool vip);
    void setHeadIcon(const std::string& headID);
    void showPanel(Widget_playerDesc::Panel panel);
    void dialogShow(std::function<void()> done = {});
    void dialogHide(std::function<void()> done = {}); // and removes it

    Own<Widget_playerDesc> body_;

private:
    std::shared_ptr<Picture> head_;
};
