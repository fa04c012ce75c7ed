#pragma once

#include <memory>

#include "game/profile/UserInfo.h"
#include "host/Own.h"
#include "host/Pictures.h"
#include "host/RtAgent.h"
#include "shell/GameAction.h"

// The title bar of the lobby, the ready screens and the cue cabinet, over the controls of their layout: who
// the player is, and what they have. Head, name and totals follow the profile; the level is as the screen
// last set it, or as the server told it since.
class Logic_generalTitle : public Removable {
public:
    Logic_generalTitle(const gameui::Symbols& symbols, const gameui::Selectors& selectors);
    void remove() override;

    void setTitleInfo(const UserInfo::BaseInfo& info);
    enum class LeftBtn { back, teach };
    void setLeftBtnType(LeftBtn kind); // shows one of the two, which the layout hides
    void setChip(double chip);

    Event<> evBack;

private:
    void setHead(const std::string& headID);
    void setVip(bool vip);
    void listenToProfile();
    void listenToButtons(const gameui::Selectors& selectors);

    gameui::Symbols symbols_;
    RtAgent agent_;
    std::shared_ptr<Picture> head_;
    Listeners listeners_;
};

// The title bar makes room for the search of an opponent, and comes back. It moves the screen's own controls.
class Action_generalTitle : public GameAction {
public:
    explicit Action_generalTitle(const gameui::Symbols& screen) : GameAction("layer_titleGeneral", screen) {}
    void up(std::function<void()> done = {}) { play("titleGeneral_up", std::move(done)); }
    void down(std::function<void()> done = {}) { play("titleGeneral_down", std::move(done)); }
};
