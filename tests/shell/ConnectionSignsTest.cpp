#include "server/UpdateServer.h"
#include "shell/Dialog_pushTips.h"
#include "shell/Shell.h"
#include "shell/standing.h"
#include "support/ServerTest.h"
#include "toolkit/Toolkit.h"
#include "toolkit/display/Stages.h"
#include "toolkit/gameui/UIBase.h"

namespace {

// What a signed-in player sees of the connection, played against the server.
class ConnectionSignsTest : public ServerTest {
protected:
    std::optional<server::UpdateServer> updates;

    void SetUp() override {
        server.emplace(server::GameServer::Options{folder.path() / "server", 0, 0});
        updates.emplace(folder.path() / "published", 0);
        device.emplace(folder.path() / "device", server->gatePort());
        device->config.updateUrl = updates->url();
        addToolkit(device->app);
        session = &device->app.add<Session>(device->config);
        addShell(device->app, {});
        ASSERT_EQ(signIn(), "");
    }
    int connectingSigns() {
        int count = 0;
        for (auto& stage : the<Stages>().getStages())
            for (auto& node : stage->root().children()) count += shows(*node, "s9_connect");
        return count;
    }
    static bool shows(DisplayNode& node, const std::string& name) {
        if (!node.visible()) return false;
        if (node.uiObject && node.uiObject->name() == name) return true;
        return std::ranges::any_of(node.children(), [&](auto& child) { return shows(*child, name); });
    }
    void drop() {
        server->dropLinks();
        ASSERT_TRUE(until([&] { return connectingSigns() == 1; }));
        the<GameDirector>().refreshStage(); // the player goes on to another screen
        EXPECT_EQ(connectingSigns(), 1);
        ASSERT_TRUE(until([&] { return connectingSigns() == 0; }));
        play(1);
    }
};

TEST_F(ConnectionSignsTest, aDropIsShownUntilTheSessionGoesOn) {
    drop();
    EXPECT_EQ(device->dialogs.message(), "") << "no newer files, no word of them";
}

TEST_F(ConnectionSignsTest, newerFilesAreOfferedOnce) {
    Files published{{}, folder.path() / "published"};
    published.write("@data://pool.idx.3", "0 *end*\n");
    published.write("@data://pool.rev", "3");
    drop();
    drop();
    EXPECT_EQ(device->dialogs.message(), "线上版本已更新，请重新开启游戏并连线");
    toast(toasts::notOpen);
    device->dialogs.answer(0);
    EXPECT_EQ(the<Standing>().count(), 0) << "no finger reaches what the update hides";
    ASSERT_TRUE(until([&] { return !device->dialogs.message().empty(); }));
    EXPECT_EQ(device->dialogs.message(), "更新完成！请重新开启游戏并登录！");
    EXPECT_FALSE(device->host.exiting());
    device->dialogs.answer(0);
    frame();
    EXPECT_TRUE(device->host.exiting());
}

TEST_F(ConnectionSignsTest, aRefusalIsATipWhenItHasOne) {
    for (auto [code, tips] : {std::pair("160201", 1), std::pair("999999", 0)}) {
        the<Requests>().evError(code);
        EXPECT_EQ(the<Standing>().count(), tips) << code;
        play(5);
    }
}

} // namespace
