#include "game/master/Logic_masterVideo.h"

#include "game/master/MasterVisit.h"
#include "session/analysismanager.h"
#include "toolkit/core/async.h"

Logic_masterVideo::Logic_masterVideo(RtAgent& logic, const ModuleArgs& args)
    : Logic_masterGeneral(logic, args.at(0).text(), true), isFirst_(args.size() > 1 && args[1].flag()) {
    constexpr double pause = 2;
    scene_->setModel();
    for (const char* button : {"btn_menuGame_l", "btn_menuGame_r"}) scene_->symbols[button].hide();
    scene_->titleBgWidget->titleMaster->isShowMasterHit(true);
    scene_->masterVideoActionShow(isFirst_);
    scene_->flyGoalLogic->playMtoP([] {});
    table_->setCoachsCue("10402004");
    scene_->powerBarWidget->setChangeCueBtnState(false);
    table_->showState();
    listeners_ += scene_->evVideo.add([this] { goBack(); });
    listeners_ += scene_->evLeft.add([this] { leave(false); });
    listeners_ += scene_->evRight.add([this] { leave(true); });
    rtAgent.wait(pause, [this] { shoot(); });
}

void Logic_masterVideo::shoot() {
    const pool::Shot& shot = step().shot;
    table_->showState();
    std::vector<async::Task> phases = {[this, shot](Callback next) {
        table_->autoAiming({shot.aimx, shot.aimy}, 1, next);
    }};
    if (shot.spinx != 0 || shot.spiny != 0)
        phases.push_back([this, shot](Callback next) {
            table_->autoSpin({shot.spinx, shot.spiny}, 1, true, next);
        });
    phases.push_back([this, shot](Callback next) { table_->masterAutoForce(shot, 1, next); });
    async::series(rtAgent, std::move(phases));
}

void Logic_masterVideo::end(bool) {
    if (isFirst_ && !map_.isKBall && isFirstLevel())
        analysismanager::log("master_levelFirstSuc", "Vantel帮打");
    if (isFirst_) return report();
    scene_->isAllIntervalEnd(rtAgent.guard([this] { goBack(); }));
}

// The next play reports again.
void Logic_masterVideo::refused() {
    scene_->symbols["btn_masterVideo_exit"].show();
}

void Logic_masterVideo::goBack() {
    if (std::exchange(isGoing_, true)) return;
    scene_->flyGoalLogic->playPtoM([this] {
        theOrNew<MasterVisit>().evVideoOver(false);
        remove();
    });
}

void Logic_masterVideo::leave(bool isOn) {
    theOrNew<MasterVisit>().evVideoOver(true);
    if (isOn) return goOn();
    leaveFor("generalLoading", {"masterReady"});
}
