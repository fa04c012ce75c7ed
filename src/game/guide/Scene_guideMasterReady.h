#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "game/card/Logic_generalTitle.h"
#include "shell/Action_guideGeneral.h"
#include "shell/GameScene.h"
#include "shell/GameWidget.h"
#include "toolkit/ui/Node.h"

// One of the shots that are ahead.
class Widget_guideCheckPoint : public GameWidget {
public:
    Widget_guideCheckPoint(RtAgent& owner, UIBase& father, int index); // from 1
};

// The coach comes in, and stands in a light.
class Action_guideMaster : public GameAction {
public:
    explicit Action_guideMaster(UIBase& father) : GameAction("act_guide_vantel", father) {}
    void masterUp(std::function<void()> done = {});
};

// Before the coach's four shots.
class Scene_guideMasterReady : public GameScene {
public:
    Scene_guideMasterReady();

    Own<Logic_generalTitle> titleLogic;
    Own<Action_guideMaster> masterAction;
    Own<Action_guideGeneral> guideTips;

    Event<> evBackToMain, evStart;

    ui::TouchNodePtr getNodeUI(std::string_view name) const; // nothing when there is no such control

private:
    std::vector<Own<Widget_guideCheckPoint>> checkPoints_;
};
