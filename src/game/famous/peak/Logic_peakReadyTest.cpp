#include "game/famous/peak/Logic_peakReadyTest.h"

#include "game/friends/Net_friend.h"
#include "game/profile/UserInfo.h"
#include "host/App.h"
#include "session/analysismanager.h"

Scene_peakReadyTest::Scene_peakReadyTest() : Scene_ready({"CSD_mainChallenge"}) {
    startWidget = own<Widget_readyStart>(rtAgent, symbols["cont_mainChallenge_unit_readyStart"]);
    startWidget->hideInfo(); // all there is to know stands above
}

Logic_peakReadyTest::Logic_peakReadyTest(RtAgent& logic) : ScreenModule(logic) {
    scene_->titleLogic->setTitleInfo(the<UserInfo>().getBaseInfo());
    listeners_ += scene_->evBackToMain.add([this] { leaveFor("main"); });
    listeners_ += scene_->startWidget->evStart.add([this] {
        analysismanager::log("master_startBtnClick");
        leaveFor("peakGame");
    });
    the<Net_friend>().setMyFriendStatus("masterReady");
}
