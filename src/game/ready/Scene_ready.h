#pragma once

#include <functional>
#include <initializer_list>

#include "game/card/Logic_generalTitle.h"
#include "game/friends/Widget_chatFriendBtn.h"
#include "shell/GameAction.h"
#include "shell/GameScene.h"
#include "shell/InputLock.h"

// What the ready screens of all modes have: the club room, and over it the title bar with the way back to the
// lobby and the chat.
class Scene_ready : public GameScene {
public:
    Own<Logic_generalTitle> titleLogic;
    Event<> evBackToMain;

protected:
    explicit Scene_ready(std::initializer_list<const char*> panels); // of the mode: "CSD_mainClub"
    // A search can be refused while the panels still make room for it: they come back from where that ends.
    void whenRoomIsMade(GameAction& panels, std::function<void()> comeBack);

private:
    Own<Widget_chatFriendBtn> chat_;
    InputLock makingRoom_;
};
