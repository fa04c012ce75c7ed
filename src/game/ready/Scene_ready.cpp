#include "game/ready/Scene_ready.h"

Scene_ready::Scene_ready(std::initializer_list<const char*> panels) : GameScene("scene_main", Inner::later) {
    auto build = [this](const char* panel) {
        createInner(panel);
        symbols[panel].show();
    };
    build("CSD_bgGeneral");
    for (const char* panel : panels) build(panel);
    build("CSD_titleGeneral");
    titleLogic = own<Logic_generalTitle>(symbols, selectors);
    titleLogic->setLeftBtnType(Logic_generalTitle::LeftBtn::back);
    listeners_ += titleLogic->evBack.add([this] { evBackToMain(); });
    chat_ = own<Widget_chatFriendBtn>(rtAgent, symbols["cont_titleGeneral_friendbtn"]);
}

void Scene_ready::whenRoomIsMade(GameAction& panels, std::function<void()> comeBack) {
    makingRoom_ = InputLock(rtAgent);
    panels.timeline().waitFinish(rtAgent.guard([this, comeBack = std::move(comeBack)] {
        makingRoom_.release();
        comeBack();
    }));
}
