/*
 * Keeps one toast in place at a time through a shared event, evNext. A new toast fires it, so that
 * the one before leaves, and then listens to it itself. The same listener is what isToastShown
 * looks for, so a toast counts as shown until its removal, its way out included.
 */
#include "shell/Dialog_pushTips.h"

#include <algorithm>

#include "host/App.h"
#include "shell/Config_dialog.h"
#include "shell/standing.h"
#include "toolkit/gameui/Label.h"

namespace {
constexpr double shownTime = 3;
struct Toasts {
    Event<> evNext;
};
} // namespace

Dialog_pushTips::Dialog_pushTips(const Record& tips) : Dialog_pushTips(tips, 0.032) {}

Dialog_pushTips::Dialog_pushTips(const Record& tips, double delay) : GameDialog("pop_pushTips") {
    // Must come before the listener below is added, or the new toast would dismiss itself.
    endToast(); // they all stand in one place: the last one is read
    listeners_ += theOrNew<Toasts>().evNext.add([this] { dialogHide(); });
    gameui::Label& content = symbols.label("txt_pushTips_content");
    content.setText(tips[1]);
    const Size text = content.getSize(); // a sentence can need more than the frame that is meant for it
    // With tips[2] at 240, a text 300 wide gets a frame of 340, and one 150 wide keeps 240.
    symbols["s9_pushTips_os"].setSize(std::max(tips[2].number(), text.w + 40),
                                      std::max(tips[3].number(), text.h + 12));
    listeners_ += selectors.listen("btn_pushTips_evTapped", [this] { dialogHide(); });
    // The three seconds count from the end of the way in. A tap before that drops this callback,
    // so the wait never starts.
    appear(
        "frameError_in", [this] { rtAgent.wait(shownTime, [this] { dialogHide(); }); }, delay);
}

void Dialog_pushTips::dialogHide(std::function<void()> done) {
    leave("frameError_out", std::move(done));
}

void endToast() {
    theOrNew<Toasts>().evNext();
}

bool isToastShown() {
    return !theOrNew<Toasts>().evNext.empty();
}

void toast(const std::string& id, const std::vector<Record>& arguments) {
    stand<Dialog_pushTips>(Config_dialog::getPushTipsData(id, arguments));
}
