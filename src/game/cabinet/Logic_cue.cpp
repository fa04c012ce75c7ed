#include "game/cabinet/Logic_cue.h"

#include "game/friends/Net_friend.h"
#include "game/shop/Dialog_shop.h"
#include "session/analysismanager.h"
#include "shell/standing.h"

Logic_cue::Logic_cue(RtAgent& logic) : ScreenModule(logic, {}) {
    analysismanager::log("cueBox_cueBoxBtnClick");
    scene_ = own<Scene_gameCue>();
    the<Net_friend>().setMyFriendStatus("cueBox");
    listeners_ += scene_->evBackToMain.add([this] { leave("main"); });
    listeners_ += scene_->evGoToGetEquip.add([this](const std::string& target) {
        target == "market" ? void(stand<Dialog_shop>(Dialog_shop::Tab::goods)) : leave(target);
    });
}

void Logic_cue::leave(const std::string& target) {
    leaveFor("generalLoading", {target});
}
