#include "game/guide/Logic_guideMasterReady.h"

#include "shell/GameConfig.h"

Logic_guideMasterReady::Logic_guideMasterReady(RtAgent& logic) : ScreenModule(logic) {
    scene_->titleLogic->setTitleInfo(the<UserInfo>().getBaseInfo());
    scene_->masterAction->masterUp();
    scene_->guideTips->setDescAndSound(GameConfig::readTemplate("data.templateData.guide.guide_17102001"));
    listeners_ += scene_->evStart.add([this] { leaveFor("generalLoading", {"guideMasterGame"}); });
    listeners_ += scene_->evBackToMain.add([this] { leaveFor("main"); });
    lock_ = InputLock(rtAgent, {scene_->getNodeUI("btn_readyStart_start")});
    for (const char* shut :
         {"btn_titleGeneral_back", "btn_titleGeneral_option", "img_titleGeneral_chip_plus"})
        scene_->symbols[shut].setAlpha(0.3);
}
