#pragma once

#include <string>
#include <vector>

#include "game/club/Config_club.h"
#include "game/club/Widget_clubHead.h"
#include "game/ready/Logic_generalCitys.h"
#include "game/ready/Scene_ready.h"
#include "game/ready/Widget_readyReward.h"
#include "game/ready/Widget_readyStart.h"
#include "game/ready/slides.h"
#include "shell/Action_guideGeneral.h"

// Where a player chooses a city's club and its stake, sees its task, and meets an opponent.
class Scene_clubReady : public Scene_ready {
public:
    Scene_clubReady();

    Own<Logic_generalCitys> citysLogic;
    Own<Widget_readyStart> startWidget;
    Own<Widget_clubHead> leftClubHeadWidget, rightClubHeadWidget; // the player, the opponent

    Event<> evCancel, evRefreshTask, evGetTaskReward;

    Own<Action_guideGeneral> guideTips; // what the coach says, only with `addGuideTips`
    void addGuideTips();                // he stands behind the panels, where the cities are

    void seek(double fee); // an opponent who puts in as much
    void cancelMatch();
    void hideCancelBt() { symbols["btn_matching_cancel"].hide(); }
    void matchHeadEnd();
    void meet(const Record& enemy, std::function<void()> done); // they appear, and the stakes fly together
    void bonusOrInfoShow(bool info);
    void setAdmAndBonus(double fee);
    void setClubDesc(const std::string& rules);
    // An empty task: there is none to show.
    void setClubTaskInfo(const ClubTask& task, int progress);

private:
    Own<Action_generalMatch> matchAction_;
    Own<Action_generalTitle> titleAction_;
    Own<Action_generalCitySelect> cityAction_;
    Own<GameAction> readyAction_, matchingFxAction_;
    std::vector<Own<Widget_readyReward>> rewards_;
    std::shared_ptr<::Sprite> search_;
};
