#include <gmock/gmock.h>

#include <functional>

#include "game/cue/Cue.h"
#include "game/cue/Net_cue.h"
#include "game/cue/Net_equip.h"
#include "game/profile/Config_talk.h"
#include "game/profile/UserInfo.h"
#include "game/profile/profile.h"
#include "game/reward/Config_reward.h"
#include "support/ServerTest.h"

using testing::ElementsAre;

namespace {

// A signed-in player of the game server, with the profile, the cues and the parts fetched.
class ProfileTest : public ServerTest {
protected:
    UserInfo* user = nullptr;
    Net_cue* cues = nullptr;
    Net_equip* parts = nullptr;

    void SetUp() override {
        ServerTest::SetUp();
        addProfile(device->app);
        user = &the<UserInfo>();
        cues = &the<Net_cue>();
        parts = &the<Net_equip>();
        ASSERT_EQ(signIn(), "");
        fetch();
    }
    // The error of the answer; empty when all went well.
    std::string ask(const std::function<void(GameNet::Callback)>& send) {
        std::string answer = "no answer";
        send([&](const Record& err, const Record&) { answer = err.text(); });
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

// What the player sees must be what the server keeps, after every step of a cue's way.
TEST_F(ProfileTest, aCueIsBoughtLevelledFittedAndAdvanced) {
    const std::string id = "10401005";
    EXPECT_EQ(cues->getCueByID(id)->ownState(), Cue::OwnState::notOwned);
    ASSERT_EQ(ask([&](auto done) { cues->buyCue(id, done); }), "");
    EXPECT_EQ(user->getGem(), 1000 - 499);
    fetch();
    Cue::Ptr cue = cues->getCueByID(id);
    EXPECT_EQ(cue->ownState(), Cue::OwnState::owned);
    ASSERT_EQ(ask([&](auto done) { user->setCurCue(id, done); }), "");
    EXPECT_EQ(cue->ownState(), Cue::OwnState::equiped);

    double paid = 0;
    while (!cue->checkIsMaxLv()) {
        const double step = cue->needExp() - 1;
        paid += step - cue->addExp(step).restitution;
    }
    ASSERT_EQ(ask([&](auto done) { cues->cueLevelUp(id, paid, done); }), "");

    EXPECT_FALSE(cue->checkCanUpgrade());
    EXPECT_EQ(ask([&](auto done) { cues->advance(id, done); }), "130107") << "the parts aren't ready";
    for (int slot : cue->checkCanEquipNew())
        ASSERT_EQ(ask([&](auto done) { cues->wearEquip(slot, id, cue->equip(slot).getUpgradeID(), done); }),
                  "");
    ASSERT_TRUE(cue->checkCanUpgrade());
    const double cost = cue->combineCost();
    ASSERT_EQ(ask([&](auto done) { cues->advance(id, done); }), "");
    cue->advance();

    fetch();
    Cue::Ptr kept = cues->getCueByID(id);
    ASSERT_NE(kept, cue);
    EXPECT_EQ(kept->quality, 2);
    EXPECT_EQ(kept->lv, cue->lv);
    EXPECT_EQ(kept->exp, cue->exp);
    EXPECT_EQ(kept->equips(), cue->equips());
    EXPECT_EQ(user->getChip(), 50000 - paid - cost);
    EXPECT_EQ(user->getPiece(), 500 - paid);
    EXPECT_EQ(parts->getCountByID("20501001"), 0);
}

TEST_F(ProfileTest, aCueThatIsNotForSaleIsNotAskedFor) {
    takeCommands();
    EXPECT_EQ(ask([&](auto done) { cues->buyCue("10402001", done); }), "1");
    EXPECT_THAT(takeCommands(), ElementsAre());
}

TEST_F(ProfileTest, halfAReplyChangesNothing) {
    const Cue::Ptr before = current();
    for (const char* cmd : {"cue.getOwnedCues", "equip.getOwnedEquips", "userProfile.getTodayBuyTimes"})
        server->commands.add(cmd, [](server::Player&, const Record&) { return server::data("?"); });
    EXPECT_NE(ask([&](auto done) { cues->updateCueList(done); }), "");
    EXPECT_NE(ask([&](auto done) { parts->updateEquipList(done); }), "");
    EXPECT_EQ(ask([&](auto done) { user->getTodayBuyTimes(done); }), "");
    EXPECT_EQ(current(), before);
    EXPECT_EQ(parts->getCountByID("20501001"), 1);
    EXPECT_EQ(user->getBuyChipTimes(), 0);
}

TEST_F(ProfileTest, aPartFittedTwiceIsNotOwed) {
    for (int i = 0; i < 3; ++i) parts->costEquip("20501001");
    std::string gained;
    parts->evNewEquip.always(
        [&](const std::string& id) { gained = id + " " + std::to_string(parts->getCountByID(id)); });
    parts->obtainsEquip("20501001");
    EXPECT_EQ(gained, "20501001 1");
}

TEST_F(ProfileTest, theCueBoxTellsWhatItHasToOffer) {
    struct Case {
        bool canLevel, betterPart, partsReady, levelGuideDone, equipGuideDone;
        const char* hint;
    };
    const Case cases[] = {
        {true, true, false, false, false, "17107001"}, {true, true, false, true, false, "17107014"},
        {true, true, false, true, true, "17107002"},   {true, false, false, true, false, "17107002"},
        {false, true, false, false, false, ""},        {false, true, false, true, false, "17107014"},
        {false, true, false, true, true, "17107004"},  {false, false, true, false, false, "17107003"},
        {false, false, false, true, true, ""},
    };
    const Cue::Ptr cue = current();
    std::string hint;
    cues->evCueBoxNewState.always([&](const std::string& id) { hint = id; });
    for (const Case& c : cases) {
        Record guide = Record::table();
        if (c.levelGuideDone) guide.set("17107001", true);
        if (c.equipGuideDone) guide.set("17107014", true);
        server->commands.add("user.getInfo", [&](server::Player&, const Record&) {
            return Record::table({{"guide", guide}, {"piece", c.canLevel ? 500 : 0}});
        });
        ASSERT_EQ(ask([&](auto done) { user->getInfo(done); }), "");
        parts->refreshEquipList(
            Record::table({{"ownedEquips", Record::table({{"20502001", c.betterPart ? 1 : 0}})}}));
        for (int slot = 1; slot <= Cue::slots; ++slot)
            cue->setEquip(slot, std::string(c.partsReady ? "2" : "1") + "050" + std::to_string(slot) + "001");
        hint.clear();
        cues->checkCueBoxState();
        EXPECT_EQ(hint, c.hint) << "case " << &c - cases + 1;
    }
}

TEST_F(ProfileTest, experienceLiftsThePlayerLevelByLevel) {
    std::vector<int> levels;
    user->evLv.always([&](int lv) { levels.push_back(lv); });
    server->commands.add("user.getInfo", [](server::Player&, const Record&) {
        return Record::table({{"lv", 1}, {"exp", 59}});
    });
    fetch();
    // Level 1 needs 60 and level 2 needs 110; a won club match in city 1 gives 25.
    EXPECT_EQ(user->updateExp(2, 1, "win"), 25);
    EXPECT_EQ(user->getLv(), 2);
    EXPECT_EQ(user->getExp(), 24);
    EXPECT_THAT(levels, ElementsAre(2));
    EXPECT_EQ(user->getNickname().substr(0, 6), "球友") << "a reply replaces only what it carries";
}

TEST_F(ProfileTest, rewardsReachTheProfile) {
    std::vector<std::string> events;
    user->evVipState.always([&](bool vip) { events.push_back(vip ? "vip" : "no vip"); });
    user->evVipDay.always([&](double days) { events.push_back(numberText(days) + " days"); });
    user->evChip.always([&](double chips) { events.push_back(numberText(chips) + " chips"); });
    auto row = [](const char* item, int num, const char* type) {
        return Record::table(
            {{"itemID", item}, {"num", num}, {"id", "46102001"}, {"isCurrency", true}, {"type", type}});
    };
    const Record rewards = Config_reward::getRewardList(
        Record::list({row("46102001", 19, "chip"), row("46102001", 5, "coin"),
                      row("16113003", 3, "vipExperience"), row("30501001", 3, "equip")}));
    EXPECT_EQ(rewards[1]["basicData"]["tips"][1].text(), " %d 筹码");
    EXPECT_EQ(rewards[1]["serverData"]["num"], Record(19));
    EXPECT_EQ(rewards[2]["serverData"]["num"], Record(5));
    Config_reward::updateReward(rewards);
    EXPECT_THAT(events, ElementsAre("50019 chips", "vip", "3 days"));
    EXPECT_EQ(parts->getCountByID("30501001"), 1) << "one part, whatever the number";
}

} // namespace
