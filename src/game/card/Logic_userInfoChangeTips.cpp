#include "game/card/Logic_userInfoChangeTips.h"

#include <utility>

#include "game/card/Dialog_playerInfo.h"
#include "host/App.h"
#include "session/Cache.h"

Logic_userInfoChangeTips::Logic_userInfoChangeTips(RtAgent& owner) : agent_(owner, "changes of the player") {
    agent_.listen(the<UserInfo>().evExp, [this](int lv, double exp, int got) {
        checkUpgragde({lv, exp, the<UserInfo>().getLv(), double(got)});
    });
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

void Logic_userInfoChangeTips::checkUpgragde(const LevelUp& change) {
    if (change.newLv == change.oldLv) return;
    queue_.push_back([this, change](Closed closed) {
        levelUp_ = own<Dialog_levelUpTips>(change, std::move(closed));
        levelUp_->endWith(agent_);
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
        queue_.push_back([](Closed closed) {
            Dialog_playerInfo::open(std::move(closed), Dialog_playerInfo::Mode::afterMatch);
        });
        return;
    }
    the<UserInfo>().getStatInfo([](const Record& err, const Record& stat) {
        if (!err) the<Cache>().saveData("statInfo", stat["attr"]);
    });
}

void Logic_userInfoChangeTips::showNext(std::function<void()> done) {
    if (queue_.empty()) {
        if (done) done();
        return;
    }
    auto open = std::move(queue_.front());
    queue_.pop_front();
    open(agent_.guard([this, done = std::move(done)] { showNext(done); }));
}
