/*
 * Fills the two containers of the frame from one sheet, by a shared key: "option" gives
 * icon_title_option.png and text_title_option.png. The close button only fires evClose.
 */
#include "shell/Dialog_mainFrame.h"

#include "shell/publicFuncs.h"

Dialog_mainFrame::Dialog_mainFrame(const std::string& title) : GameDialog("pop_mainFrame") {
    const std::string sheet = "res://ani/asset/main/spi/main_01.plist";
    publicFuncs::createOneImgWithPlist(rtAgent, symbols["cont_mainFrame_icon"], sheet,
                                       "icon_title_" + title + ".png");
    publicFuncs::createOneImgWithPlist(rtAgent, symbols["cont_mainFrame_title"], sheet,
                                       "text_title_" + title + ".png");
    listeners_ += selectors.listen("btn_pop_main_close_evTapped", [this] { evClose(); });
}

void Dialog_mainFrame::dialogShow(std::function<void()> done) {
    appear("mainFrame_in", std::move(done));
}

// `leave` acts once: a second call returns at once and its `done` is never called.
void Dialog_mainFrame::dialogHide(std::function<void()> done) {
    leave("mainFrame_out", std::move(done));
}
