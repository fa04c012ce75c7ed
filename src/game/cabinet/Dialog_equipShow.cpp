#include "game/cabinet/Dialog_equipShow.h"

Dialog_equipShow::Dialog_equipShow(const Equip& part, int count, State state) : GameDialog("pop_equipShow") {
    symbols.label("txt_equipShow_name").setText(part.name);
    symbols.label("txt_equipShow_desc").wrap();
    symbols.label("txt_equipShow_desc").setText(part.desc);
    symbols.label("txt_equipShow_num").setText("x " + std::to_string(count));
    part.icon.create(*symbols["cont_equipShow_equip_icon"].getNode(), rtAgent);
    symbols["nod_equipShow_1"].setVisible(state == State::needEquip);
    symbols["nod_equipShow_2"].setVisible(state == State::equipDisabled);
    symbols["nod_equipShow_3"].setVisible(state == State::hadEquip);
    leaveBy("btn_equipDesc_confirm", &evEquip);
    leaveBy("btn_nod_equipShow_market", &evToMarket);
    leaveBy("btn_nod_equipShow_famous", &evToFamous);
    leaveBy("btn_nod_equipShow_ladder", &evToLadder);
    leaveBy("btn_equipShow_cancel", nullptr);
    leaveBy("btn_equipShow", nullptr);
    appear("pop_equipDesc_in");
}

void Dialog_equipShow::leaveBy(const char* button, const Event<>* event) {
    listeners_ += selectors.listen(std::string(button) + "_evTapped", [this, event] {
        leave("pop_equipDesc_out", [this, event] {
            if (event) event->dispatch();
            evClose();
        });
    });
}
