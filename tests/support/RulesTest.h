#pragma once

#include <memory>
#include <string>

#include "support/ServerTest.h"

// A game server alone, on the test's clock. Its players ask without a connection, and a test may bring
// templates of its own.
class RulesTest : public ServerTest {
protected:
    void SetUp() override { server.emplace(server::GameServer::Options{folder.path() / "server", 0, 0, 7}); }
    int wantedErrors = 0;
    void TearDown() override { EXPECT_EQ(machineLoop.errors(), wantedErrors); }

    Record ask(server::Player& player, const std::string& cmd, const Record& args = {}) {
        auto reply = std::make_shared<Record>(); // the answer may come later
        server->ask(player, cmd, args, [reply](const Record& answer) { *reply = answer; });
        return *reply;
    }
    void wait(double seconds) {
        for (int frame = 0; frame < 10 * seconds; ++frame) machineLoop.advance(0.1);
    }

    // "map.map_11511001": before the server first reads it.
    void writeTemplate(std::string name, const Record& record) {
        std::ranges::replace(name, '.', '/');
        const Files files({}, folder.path() / "server");
        EXPECT_EQ(files.write("@data://cache/data/templateData/" + name + ".rec", writeRecord(record)), "");
    }
};
