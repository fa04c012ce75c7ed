#include "game/master/Dialog_masterRing.h"

#include <utility>

#include "shell/publicFuncs.h"

namespace {

class Widget_masterRing : public GameWidget {
public:
    Widget_masterRing(RtAgent& owner, UIBase& father, const std::string& city, const RingData& ring)
        : GameWidget(owner, "unit_masterRing", father) {
        for (const char* name : {"txt_masterRing_desc_1_1", "txt_masterRing_desc_2_2"}) {
            auto& text = symbols.label(name);
            text.setText(fill(text.getText(), {city, ring.name}));
        }
        ring.icon.create(*symbols["cont_masterRing_ring"].getNode(), rtAgent);
    }
};

} // namespace

Dialog_masterRing::Dialog_masterRing(int city, const RingData& ring, std::function<void()> closed)
    : GameDialog("pop_gameFrame") {
    symbols.label("txt_gameFrame_title").setText("解锁：大师戒指");
    publicFuncs::createOneImgWithPlist(rtAgent, symbols["nod_gameFrame_btn_spi"],
                                       "res://ani/asset/general/spi/general_01.plist",
                                       "text_general_continue.png");
    card_ = own<Widget_masterRing>(rtAgent, symbols["cont_gameFrame_unit"],
                                   Config_master::getCityData(city).name, ring);
    listeners_ += selectors.listen("btn_gameFrame_contiune_evTapped", [this] { turnPage(); });
    listeners_ += selectors.listen("btn_gameFrame_evTapped", [this, closed = std::move(closed)] {
        if (isTurned_) leave("gameFrame_out", closed);
    });
    appear("gameFrame_in");
}

void Dialog_masterRing::turnPage() {
    isTurned_ = true;
    card_->symbols["area_masterRing_1"].hide();
    card_->symbols["area_masterRing_2"].show();
    symbols["btn_gameFrame_contiune"].hide();
}
