#include "game/match/Logic_guideGameTips.h"

#include <fmt/format.h>

#include <utility>

#include "host/App.h"
#include "session/Cache.h"

namespace {
constexpr int hints = 4;
constexpr double patience = 1;
} // namespace

Logic_guideGameTips::Logic_guideGameTips(RtAgent& owner, const gameui::Symbols& symbols,
                                         Widget_msgTips& referee)
    : agent_(owner, "hints"),
      symbols_(symbols),
      referee_(referee),
      speaking_(referee.evTips.add([this] { makeRoom(); })),
      title_(own<GameAction>("layer_titleBg", symbols)),
      menu_(own<GameAction>("layer_menuGame", symbols)) {}

void Logic_guideGameTips::remove() {
    speaking_.remove();
    title_.reset();
    menu_.reset();
    agent_.remove();
}

// A run that is cut short counts too.
void Logic_guideGameTips::guideStart(int kind) {
    constexpr int most = 2;
    const std::string key = std::to_string(kind);
    const int times = the<Cache>().getData("guide")[key].integer();
    if (times >= most) return;
    the<Cache>().saveValueWithKey("guide", key, times + 1);
    kind_ = kind;
    show(1);
}

UIBase* Logic_guideGameTips::picture(int hint) const {
    return symbols_.find(fmt::format("img_guide_{:02}_{:02}", kind_, hint));
}

void Logic_guideGameTips::show(int hint) {
    constexpr double apart = 10, shown = 3;
    if (hint > hints) return;
    if (referee_.isShown()) return showIn(patience, hint);
    if (UIBase* before = picture(curIndex_)) before->hide();
    curIndex_ = hint;
    isShown_ = true;
    picture(hint)->show();
    move("on", [this] { leaving_ = agent_.wait(shown, [this] { leave(); }); });
    showIn(apart, hint + 1);
}

void Logic_guideGameTips::showIn(double seconds, int hint) {
    next_.cancel();
    next_ = agent_.wait(seconds, [this, hint] { show(hint); });
}

void Logic_guideGameTips::leave() {
    if (!std::exchange(isShown_, false)) return;
    leaving_.cancel();
    move("off", [this, hint = curIndex_] { picture(hint)->hide(); });
}

void Logic_guideGameTips::makeRoom() {
    if (!isShown_) return;
    leave();
    showIn(patience, curIndex_);
}

void Logic_guideGameTips::move(const char* motion, std::function<void()> done) {
    const bool isTitle = curIndex_ == 1 || curIndex_ == hints;
    const std::string clip = isTitle ? "act_guide_title_" : "act_guide_menu_";
    (isTitle ? title_ : menu_)->play(clip + motion, std::move(done));
}
