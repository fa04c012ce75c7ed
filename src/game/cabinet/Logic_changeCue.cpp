#include "game/cabinet/Logic_changeCue.h"

#include "game/profile/UserInfo.h"
#include "session/analysismanager.h"
#include "shell/Dialog_pushTips.h"
#include "toolkit/core/async.h"

Scene_changeCue::Scene_changeCue() : GameScene("scene_cue", Inner::later) {
    setModel();
    list_ = own<Layer_cueList>(symbols.get<gameui::CCSRoot>("CSD_cueList"));
    addAutoSound(list_->selectors);
    list_->withCueList(Layer_cueList::allCues()).createCueList();
    list_->setType(Layer_cueList::Type::match);
    list_->hidePieceCount();
    panel_ = own<Layer_cuePropertyPanel>(symbols.get<gameui::CCSRoot>("CSD_cueProperty"));
    addAutoSound(panel_->selectors);
    panel_->setButtonType(Layer_cuePropertyPanel::Buttons::equip);

    listeners_ += list_->evChooseCue.add([this](const Cue::Ptr& cue) {
        cue_ = cue;
        panel_->setData(cue);
        panel_->setEquipBtnState(cue->ownState());
    });
    listeners_ += list_->evScreenClose.add([this] { evClose(); });
    listeners_ += panel_->evBtnEquipTapped.add([this] { useCue(); });
    enterList();
}

void Scene_changeCue::enterList() {
    list_->enter();
    panel_->enter();
    list_->chooseByCueID(the<UserInfo>().getCurCue());
}

void Scene_changeCue::leaveList(Done done) {
    async::parallel(
        rtAgent,
        {[this](Callback next) { list_->leave(next); }, [this](Callback next) { panel_->leave(next); }},
        std::move(done));
}

void Scene_changeCue::useCue() {
    if (!cue_->isOwned()) return toast(toasts::notYourCue);
    panel_->setEquipBtnState(Cue::OwnState::equiped);
    the<UserInfo>().setCurCue(cue_->id, rtAgent.guard([this](const Record&, const Record&) {
        panel_->setEquipBtnState(cue_->ownState());
        list_->updateCueBoxes();
    }));
}

Logic_changeCue::Logic_changeCue(RtAgent& logic, const ModuleArgs& args) : ScreenModule(logic) {
    listeners_ += scene_->evClose.add([this] { scene_->leaveList([this] { remove(); }); });
    listeners_ += the<GameDirector>().evEnter.add([this] { remove(); }); // the match has ended
    const std::string mode = args.empty() ? "" : args[0].text();
    analysismanager::log("custom_usedChangeCue", mode);
}
