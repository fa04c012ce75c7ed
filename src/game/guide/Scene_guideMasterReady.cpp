#include "game/guide/Scene_guideMasterReady.h"

#include "toolkit/gameui/Label.h"
#include "toolkit/gameui/ListViewPanel.h"

Widget_guideCheckPoint::Widget_guideCheckPoint(RtAgent& owner, UIBase& father, int index)
    : GameWidget(owner, "slt_guide_checkpoint", father) {
    const char* names[] = {"瞄准发力", "高杆跟进", "低杆拉回", "全力开球"};
    symbols.label("txt_guide_checkpoint_num").setText(index);
    symbols.label("txt_guide_checkpoint_name").setText(names[index - 1]);
}

void Action_guideMaster::masterUp(std::function<void()> done) {
    play("atc_gudie_turnUp", [this, done = std::move(done)] {
        timeline().repeatAction("atc_gudie_effect");
        if (done) done();
    });
}

Scene_guideMasterReady::Scene_guideMasterReady() : GameScene("scene_main", Inner::later) {
    for (const char* section : {"CSD_bgGeneral", "CSD_mainGuide", "CSD_titleGeneral"}) {
        createInner(section);
        symbols[section].show();
    }
    titleLogic = own<Logic_generalTitle>(symbols, selectors);
    titleLogic->setLeftBtnType(Logic_generalTitle::LeftBtn::back);
    masterAction = own<Action_guideMaster>(symbols["act_guide_vantel"]);
    guideTips = own<Action_guideGeneral>(symbols["cont_mainGuide_unit_gameGuide"]);
    guideTips->symbols["img_gameGuide_coach"].hide(); // he stands there already, larger
    constexpr int shots = 4;
    symbols.list("scr_mainGuide_slt_master")
        .createList(
            [this](UIBase& container, int index) {
                return checkPoints_.emplace_back(own<Widget_guideCheckPoint>(rtAgent, container, index))
                    .get();
            },
            shots);
    listeners_ += titleLogic->evBack.add([this] { evBackToMain(); });
    listeners_ += selectors.listen("btn_readyStart_start_evTapped", [this] { evStart(); });
}

ui::TouchNodePtr Scene_guideMasterReady::getNodeUI(std::string_view name) const {
    UIBase* widget = symbols.find(name);
    return widget ? widget->touchNode() : nullptr;
}
