#include "game/checkin/Logic_signIn.h"

#include "game/checkin/Dialog_signInReward.h"
#include "game/profile/UserInfo.h"
#include "shell/standing.h"

namespace {
constexpr double reading = 3; // seconds for the opened card
}

Logic_signIn::Logic_signIn(RtAgent& logic, const ModuleArgs& args)
    : ScreenModule(logic), week_(args.empty() ? Record() : args[0]) {
    listeners_ += scene_->evResult.add([this](int stars) { finish(stars); });
    if (week_.days.empty()) {
        sayGoodbye();
        return;
    }
    scene_->createList(week_);
    greet();
}

void Logic_signIn::greet() {
    scene_->masterTalk(Config_signIn::getRandomSoundID(Config_signIn::Words::greeting), [this] {
        scene_->showMiniGameAction(week_.today, [this] {
            rtAgent.wait(reading, [this] { scene_->minigameCreate(*week_.days[week_.today - 1].game); });
        });
    });
}

void Logic_signIn::finish(int stars) {
    the<UserInfo>().getSignInGameResult(Record::table({{"stars", stars}}),
                                        rtAgent.guard([this, stars](const Record& err, const Record& rows) {
                                            if (err) {
                                                printError("====================小游戏结算失败:", err);
                                                the<UserInfo>().getInfo(); // the server may have booked it
                                                return goBack();
                                            }
                                            scene_->resultStar(stars, [this, rows] { reward(rows); });
                                        }));
}

void Logic_signIn::reward(const Record& rows) {
    auto& today = week_.days[week_.today - 1].rewards;
    for (size_t i = 0; i < std::min(today.size(), rows.size()); ++i) today[i].isReward = true;
    scene_->showList();
    scene_->createList(week_);
    stand<Dialog_signInReward>(rows, rtAgent.guard([this] { sayGoodbye(); }));
}

void Logic_signIn::sayGoodbye() {
    scene_->masterTalk(Config_signIn::getRandomSoundID(Config_signIn::Words::farewell), [this] { goBack(); });
}

void Logic_signIn::goBack() {
    leaveFor("generalLoading", {"main", Record::table({{"noSignIn", true}})});
}
