#include "game/famous/peak/Logic_peakReadyTest.h"

#include "game/friends/Net_friend.h"
#include "game/profile/UserInfo.h"
#include "host/App.h"
#include "session/analysismanager.h"

Scene_peakReadyTest::Scene_peakReadyTest() : GameScene("scene_main", Inner::later) {
    for (const char* section : {"CSD_bgGeneral", "CSD_mainChallenge", "CSD_titleGeneral"}) {
        createInner(section);
        symbols[section].show();
    }
    titleLogic = own<Logic_generalTitle>(symbols, selectors);
    titleLogic->setLeftBtnType(Logic_generalTitle::LeftBtn::back);
    startWidget = own<Widget_readyStart>(rtAgent, symbols["cont_mainChallenge_unit_readyStart"]);
    startWidget->setIsHaveOLNum(false);
    startWidget->symbols["swh_readyStart_info"].hide(); // all there is to know stands above
    chatWidget = own<Widget_chatFriendBtn>(rtAgent, symbols["cont_titleGeneral_friendbtn"]);
    listeners_ += titleLogic->evBack.add([this] { evBackToMain(); });
}

void Scene_peakReadyTest::remove() {
    chatWidget.reset();
    startWidget.reset();
    titleLogic.reset();
    GameScene::remove();
}

Logic_peakReadyTest::Logic_peakReadyTest(RtAgent& logic) : Module(logic), scene_(own<Scene_peakReadyTest>()) {
    scene_->titleLogic->setTitleInfo(the<UserInfo>().getBaseInfo());
    listeners_ += scene_->evBackToMain.add([this] { leaveFor("main"); });
    listeners_ += scene_->startWidget->evStart.add([this] {
        analysismanager::log("master_startBtnClick");
        leaveFor("peakGame");
    });
    the<Net_friend>().setMyFriendStatus("masterReady");
}

void Logic_peakReadyTest::remove() {
    scene_.reset();
    Module::remove();
}
