#pragma once

#include <functional>
#include <string>

#include "game/account.h"
#include "game/cue/Cue.h"
#include "game/cue/Net_cue.h"
#include "game/cue/Net_equip.h"
#include "game/profile/UserInfo.h"
#include "support/ServerTest.h"

// A signed-in player of the game server, with the profile, the cues and the parts fetched.
class PlayerTest : public ServerTest {
protected:
    UserInfo* user = nullptr;
    Net_cue* cues = nullptr;
    Net_equip* parts = nullptr;

    void SetUp() override {
        ServerTest::SetUp();
        addAccount(device->app);
        user = &the<UserInfo>();
        cues = &the<Net_cue>();
        parts = &the<Net_equip>();
        ASSERT_EQ(signIn(), "");
        settle();
        fetch();
    }
    Record reply; // what the last answer brought
    // The error of the answer; empty when all went well.
    std::string ask(const std::function<void(GameNet::Answer)>& send) {
        std::string answer = "no answer";
        send([&](const Record& err, const Record& brought) {
            answer = err.text();
            reply = brought;
        });
        until([&] { return answer != "no answer"; }, 5);
        return answer;
    }
    void fetch() {
        EXPECT_EQ(ask([&](auto done) { user->getInfo(done); }), "");
        EXPECT_EQ(ask([&](auto done) { cues->updateCueList(done); }), "");
        EXPECT_EQ(ask([&](auto done) { parts->updateEquipList(done); }), "");
    }
    Cue::Ptr current() { return cues->getCueByID(user->getCurCue()); }
};
