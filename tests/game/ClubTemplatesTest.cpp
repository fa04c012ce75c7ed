#include <gtest/gtest.h>

#include "game/club/Config_club.h"
#include "support/AppTest.h"

using ClubTemplatesTest = AppTest;

TEST_F(ClubTemplatesTest, everyTaskPaysDropsOfItsCityAndQuality) {
    int tasks = 0;
    for (int city = 1; city <= 7; ++city)
        for (int quality = 1; quality <= 5; ++quality)
            for (int type = 1; type <= 8; ++type) {
                const std::string id =
                    std::to_string(quality) + "140" + std::to_string(city) + "00" + std::to_string(type);
                if (GameConfig::templatePath(id).empty()) continue;
                SCOPED_TRACE(id);
                ++tasks;
                const ClubTask& task = Config_club::getClubTaskData(id);
                EXPECT_EQ(task.quality, quality);
                const bool greatStreak = id == "51406006" || id == "51407006";
                ASSERT_EQ(task.rewards.size(), greatStreak ? 2u : 1u);
                if (!greatStreak) {
                    const std::string place = "俱乐部_" + std::to_string(city) + "_";
                    EXPECT_EQ(task.rewards[0]->name.substr(0, place.size()), place);
                }
            }
    EXPECT_EQ(tasks, 154);

    const ClubTask& potted = Config_club::getClubTaskData("31405008");
    EXPECT_EQ(fill(potted.tips, {potted.num - 7}), "再进17个球");
    EXPECT_EQ(potted.bgColorData, (Color{0, 188 / 255., 1, 1}));
    EXPECT_EQ(potted.rewards[0]->tips, " 720 碎片");
}

TEST_F(ClubTemplatesTest, rewardsCarryTheAmountsOfTheirDrops) {
    for (const auto& file : std::filesystem::directory_iterator(RESOURCE_DIR "/data/templateData/reward")) {
        const std::string id = file.path().stem().string().substr(7);
        for (const Record& row : GameConfig::readTemplateByID(id)["rewardData"].items())
            EXPECT_EQ(row[2].number(), templateOf<Drop>(row[1].text()).num) << id;
    }
}
