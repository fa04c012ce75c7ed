#include <fmt/format.h>
#include <gmock/gmock.h>

#include <tuple>
#include <utility>

#include "session/analysismanager.h"
#include "support/AppTest.h"

using testing::ElementsAre;

namespace {

struct Service : Analytics {
    std::vector<std::string> told;
    void event(const std::string& category, const std::string& action, const std::string& label,
               double value) override {
        told.push_back(fmt::format("{}|{}|{}|{}", category, action, label, value));
    }
    void screen(const std::string& name) override { told.push_back(name); }
    void user(const std::string& id, const std::string& category, const std::string& action) override {
        told.push_back(fmt::format("{}|{}|{}", id, category, action));
    }
};

using AnalyticsTest = AppTest;

TEST_F(AnalyticsTest, reportsEventsWithTheTextsOfTheList) {
    analysismanager::logEvent("login_first"); // no service: nothing happens
    auto service = std::make_shared<Service>();
    analysismanager::setConfiguration({service});
    analysismanager::logEvent("login_first", Record::table({{"param", "17001001"}, {"value", 0}}));
    analysismanager::logEvent("no such event");
    analysismanager::setAccount("100001");
    analysismanager::onScreen("screen_main");
    EXPECT_THAT(service->told,
                ElementsAre("10_登录|1001_玩家首次登陆完成|17001001|0", "100001|User|Login", "screen_main"));
}

TEST_F(AnalyticsTest, everyKindOfEventHasItsForm) {
    files.write("data://cache/data/programData/game/game_analysis.rec", R"(return {
        topic = {type = "topicName", topic = "T", name = "N", param = "P", value = 3},
        custom = {type = "custom", name = "N"}, item = {type = "itemUse", name = "N"},
        begin = {type = "missionBegin", name = "N"}, won = {type = "missionCompleted", name = "N"},
        lost = {type = "missionFailed", name = "N"}, screen = {type = "screen", name = "N"}})");
    auto service = std::make_shared<Service>();
    analysismanager::setConfiguration({service});
    const std::tuple<const char*, Record, const char*> cases[] = {
        {"topic", {}, "T|N|P|3"},
        {"topic", Record::table({{"param", ""}, {"value", 0}}), "T|N||0"},
        {"custom", {}, "N|||0"},
        {"custom", Record::table({{"cue", "10401001"}}), "N|cue|10401001|0"},
        {"custom", Record::table({{"lv", 5}}), "N|lv||5"},
        {"item", Record::table({{"count", 2}}), "Item|Use Item|N|2"},
        {"begin", {}, "Level|Level Begin|N|0"},
        {"won", {}, "Level|Level Complated|N|0"},
        {"lost", Record::table({{"cause", "time"}}), "Level|Level Failedtime|N|0"},
        {"screen", {}, "N"},
    };
    for (auto& [event, args, told] : cases) {
        analysismanager::logEvent(event, args);
        EXPECT_THAT(std::exchange(service->told, {}), ElementsAre(told)) << event;
    }
}

} // namespace
