#include "shell/Dialog_guideInstructions.h"

#include "host/Pictures.h"
#include "shell/GameConfig.h"

Dialog_guideInstructions::Dialog_guideInstructions(const std::string& guideId, std::function<void()> done)
    : GameDialog("pop_systemGuide"), info_(GameConfig::readTemplateByID(guideId)), done_(std::move(done)) {
    listeners_ += selectors.listen("btn_systemGuide_last_evTapped", [this] { turn(-1); });
    for (const char* next : {"btn_systemGuide_next_evTapped", "btn_systemGuide_forward_evTapped"})
        listeners_ += selectors.listen(next, [this] { turn(1); });
    listeners_ += selectors.listen("btn_systemGuide_close_evTapped", [this] { dialogHide(); });
    turn(0);
    appear("pop_systemGuide_on");
}

void Dialog_guideInstructions::turn(int pages) {
    page_ += pages;
    const Record& icon = info_["textureData"]["icon"];
    const int count = static_cast<int>(icon["sprite"].size());
    // Over the earlier pages, which stay beneath it.
    symbols["cont_systemGuide_img_guide"].getNode()->add<Image>(icon["path"].text() +
                                                                icon["sprite"][page_].text() + ".png");
    symbols.label("txt_systemGuide_title").setText(info_["basicData"]["name"]);
    symbols["btn_systemGuide_last"].setVisible(page_ > 1);
    for (const char* next : {"btn_systemGuide_next", "btn_systemGuide_forward"})
        symbols[next].setVisible(page_ < count);
    symbols["btn_systemGuide_close"].setVisible(page_ >= count);
}

void Dialog_guideInstructions::dialogHide() {
    leave("pop_systemGuide_off", done_);
}
