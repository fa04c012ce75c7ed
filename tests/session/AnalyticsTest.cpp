#include <fmt/format.h>
#include <gmock/gmock.h>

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

} // namespace
