#include "game/card/Logic_userInfoChangeTips.h"

#include <deque>
#include <map>
#include <utility>

#include "game/card/Dialog_playerInfo.h"
#include "game/profile/Config_exp.h"
#include "game/profile/Templates.h"
#include "host/App.h"
#include "session/Cache.h"

namespace {

// New levels that no result has told yet: the player may leave the screen before.
struct NewLevels {
    std::deque<LevelUp>& untold() { return byAccount[the<Cache>().folder()]; }

    std::map<std::string, std::deque<LevelUp>> byAccount;
    Listener exp = the<UserInfo>().evExp.add([this](int oldLv, double oldExp, int got) {
        const int lv = the<UserInfo>().getLv();
        if (lv != oldLv) untold().push_back({oldLv, oldExp, lv, double(got)});
    });
};

} // namespace

Logic_userInfoChangeTips::Logic_userInfoChangeTips(RtAgent& owner) : agent_(owner, "changes of the player") {
    theOrNew<NewLevels>(); // listens from now on
}

void Logic_userInfoChangeTips::check(const Outcome& outcome, std::function<void()> done) {
    the<UserInfo>().updateExp(outcome.sysID, outcome.level, outcome.result);
    checkTitleName(std::move(done));
}

void Logic_userInfoChangeTips::show(const Outcome& outcome, std::function<void()> done) {
    check(outcome, [this, done = std::move(done)] { showNext(done); });
}

void Logic_userInfoChangeTips::show(std::function<void()> done) {
    checkTitleName([this, done = std::move(done)] { showNext(done); });
}

void Logic_userInfoChangeTips::fetch() {
    the<UserInfo>().getInfo([before = the<UserInfo>().getBaseInfo()](auto&&...) {
        const int lv = the<UserInfo>().getLv();
        if (lv <= before.lv) return;
        double got = the<UserInfo>().getExp() - before.exp;
        for (int left = before.lv; left < lv; ++left) got += Config_exp::getUpgradeExp(left);
        theOrNew<NewLevels>().untold().push_back({before.lv, before.exp, lv, got});
    });
}

void Logic_userInfoChangeTips::checkTitleName(std::function<void()> done) {
    the<UserInfo>().getTitleRole(
        agent_.guard([this, done = std::move(done)](const Record& err, const Record& title) {
            if (!err) titleCame(textList(title));
            if (done) done();
        }));
}

// The player's card writes down the title that it has shown last; before the first time nothing counts as
// new.
void Logic_userInfoChangeTips::titleCame(const std::vector<std::string>& title) {
    const std::vector<std::string> known = textList(the<Cache>().getData("titleName"));
    bool changed = false;
    for (size_t i = 0; i < known.size(); ++i) changed |= i >= title.size() || title[i] != known[i];
    if (changed) {
        isTitleNew_ = true;
        return;
    }
    the<UserInfo>().getStatInfo([](const Record& err, const Record& stat) {
        if (!err) the<Cache>().saveData("statInfo", stat["attr"]);
    });
}

void Logic_userInfoChangeTips::showNext(std::function<void()> done) {
    std::deque<LevelUp>& levels = theOrNew<NewLevels>().untold();
    auto next = agent_.guard([this, done] { showNext(done); });
    if (!levels.empty()) {
        levelUp_ = own<Dialog_levelUpTips>(levels.front(), next);
        levelUp_->endWith(agent_);
        levels.pop_front();
    } else if (std::exchange(isTitleNew_, false)) {
        Dialog_playerInfo::open(next, Dialog_playerInfo::Mode::afterMatch);
    } else if (done) {
        done();
    }
}
