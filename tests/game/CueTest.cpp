#include <gmock/gmock.h>

#include "game/cue/Cue.h"
#include "shell/Config_dialog.h"
#include "support/AppTest.h"

using testing::ElementsAre;

namespace {

using CueTest = AppTest;

TEST_F(CueTest, partsAddToWhatTheLevelGives) {
    Cue cue("10401001");
    std::vector<double> stats;
    for (size_t i = 0; i < statKeys.size(); ++i) stats.push_back(cue.stat(Stat(i)));
    EXPECT_THAT(stats, ElementsAre(60, 60, 60, 20, 40, 40, 0, 0, 0, 0));
    cue.lv = 10;
    EXPECT_EQ(cue.stat(Stat::nScor), 210);
    cue.advance();
    cue.setEquip(1, "20501001");
    EXPECT_EQ(cue.stat(Stat::nScor), 15 * 10 + 45 + 30 + 15);
    EXPECT_EQ(cue.stat(Stat::sLine), 0.005 * 10 + 0.105);
}

TEST_F(CueTest, experienceLiftsTheCueUpToItsCap) {
    struct Case {
        int lv;
        double exp, add;
        int newLv;
        double newExp, restitution;
        int steps;
    };
    const Case cases[] = {
        {0, 5, 0, 0, 5, 0, 0},      // nothing happens
        {0, 5, 5, 1, 0, 0, 1},      // exactly enough: levels 0 and 1 need 10 each
        {0, 0, 25, 2, 5, 0, 2},     // more than one level at once
        {9, 0, 300, 10, 0, 230, 1}, // level 9 needs 70, level 10 is the cap
        {10, 0, 40, 10, 0, 40, 0},  // at the cap already
    };
    for (const Case& c : cases) {
        Cue cue("10401001");
        cue.lv = c.lv;
        cue.exp = c.exp;
        int steps = 0;
        cue.evCueLvUped.always([&](int) { ++steps; });
        const Cue::Gain gain = cue.addExp(c.add);
        EXPECT_THAT((std::vector<double>{double(gain.lv), gain.exp, gain.restitution, double(steps)}),
                    ElementsAre(c.newLv, c.newExp, c.restitution, c.steps))
            << "case " << &c - cases + 1;
        EXPECT_EQ(cue.exp, c.newExp);
    }
}

// What people write into the tables has to hold together.
TEST_F(CueTest, everyCueAndPartIsComplete) {
    for (const std::string& id : Cue::getCueIDList()) {
        Cue cue(id);
        int from = 0;
        for (cue.quality = 1; cue.quality <= 5; from = cue.maxLv(), ++cue.quality) {
            for (cue.lv = from; cue.lv <= cue.maxLv(); ++cue.lv) {
                EXPECT_GT(cue.needExp(), 0) << cue.lv;
                for (size_t i = 0; i < statKeys.size(); ++i)
                    EXPECT_GE(cue.baseStat(Stat(i)), -1e-9)
                        << id << " " << statKeys[i] << " at level " << cue.lv;
            }
        }
        EXPECT_EQ(from, 50) << id;
        EXPECT_EQ(cue.data.show.sprite.size(), 9u) << id;
        EXPECT_EQ(cue.data.price.has_value(), !cue.data.shopID.empty()) << id;
    }
    for (int slot = 1; slot <= Cue::slots; ++slot) {
        const Equip* part = &Equip::getEquipByID("1050" + std::to_string(slot) + "001");
        for (int quality = 1; quality <= 5; ++quality) {
            EXPECT_EQ(part->quality, quality);
            EXPECT_EQ(part->position, slot);
            EXPECT_EQ(part->property.size(), quality == 1 ? 2u : 3u);
            const std::string next = part->getUpgradeID();
            EXPECT_EQ(next.empty(), quality == 5);
            if (!next.empty()) part = &Equip::getEquipByID(next);
        }
    }
}

TEST_F(CueTest, aFilledToastLeavesItsTemplateAlone) {
    EXPECT_EQ(Config_dialog::getPushTipsData("102006", {10})[1].text(), "球杆要先升到10级才能升星");
    EXPECT_EQ(Config_dialog::getPushTipsData("102006")[1].text(), "球杆要先升到%d级才能升星");
}

TEST_F(CueTest, indexesNameTemplatesThatExist) {
    for (const char* index : {"city", "cue", "initialCue", "headIcon", "talkPack", "initialTalkPack"})
        for (const std::string& id : readIdList(std::string("data.templateData.global.idIndex.") + index))
            EXPECT_EQ(GameConfig::readTemplateByID(id)["basicData"]["id"].text(), id) << index;
    for (const std::string& pack : readIdList("data.templateData.global.idIndex.talkPack"))
        for (const std::string& line : textList(GameConfig::readTemplateByID(pack)["talkData"]))
            EXPECT_TRUE(GameConfig::readTemplateByID(line)["basicData"].has("sound")) << line;
}

} // namespace
