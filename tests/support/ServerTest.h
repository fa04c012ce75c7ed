#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <vector>

#include "host/App.h"
#include "host/Host.h"
#include "host/Texture.h"
#include "server/GameServer.h"
#include "session/BuildConfig.h"
#include "session/Cache.h"
#include "session/NetLogin.h"
#include "session/Session.h"
#include "shell/GameNet.h"
#include "support/BadLine.h"
#include "support/TemporaryFolder.h"
#include "toolkit/ui/TouchDispatcher.h"

// A phone with the client on it. Switched off, only its files remain.
struct Device {
    Device(const std::filesystem::path& folder, uint16_t gatePort)
        : host(app.add<Host>(app, Host::Options{.display = {.window = false}, .data = folder})) {
        config.servers = {{"127.0.0.1:" + std::to_string(gatePort), "test", 0}};
        config.debugcfg.developer = true;
        cache.setPath("clinet_config");
    }

    // A frame without drawing.
    void frame() {
        loop.moveClock();
        app.get<Input>().dispatch(loop.now());
        loop.runAgents();
        app.get<Textures>().update();
        loop.freeBuried();
    }

    App app;
    Host& host;
    Loop& loop = app.get<Loop>();
    Files& files = app.get<Files>();
    NativeUi& dialogs = app.get<NativeUi>();
    BuildConfig& config = app.add<BuildConfig>();
    Cache& cache = app.add<Cache>(files);
};

// A client and a game server on this machine, both on the test's clock.
class ServerTest : public testing::Test {
protected:
    TemporaryFolder folder;
    App machine;
    Loop& machineLoop = machine.add<Loop>();
    std::optional<server::GameServer> server;
    std::optional<BadLine> line; // for devices that are switched on from then on: line.emplace(*server)
    std::optional<Device> device;
    Session* session = nullptr;

    void SetUp() override {
        server.emplace(server::GameServer::Options{folder.path() / "server", 0, 0});
        server->mostReceived = 1000;
        switchOn();
    }
    void TearDown() override { EXPECT_EQ(errors(), 0) << "a callback failed: see the output above"; }

    virtual void switchOn() {
        device.reset();
        device.emplace(folder.path() / "device", gatePort());
        session = &device->app.add<Session>(device->config);
        device->app.add<ui::TouchDispatcher>();
        device->app.add<Requests>();
    }
    uint16_t gatePort() const { return line ? line->gatePort() : server->gatePort(); }
    int errors() const { return machineLoop.errors() + device->loop.errors(); }

    virtual void frame() {
        machineLoop.advance();
        device->frame();
    }
    void play(double seconds) {
        for (double end = machineLoop.now() + seconds - Loop::step / 2; machineLoop.now() < end;) frame();
    }
    // The program sleeps in a pocket. The system answers for it, and the world goes on.
    void sleep(double seconds) {
        the<Input>().evPause();
        for (double end = machineLoop.now() + seconds; machineLoop.now() < end;) machineLoop.advance();
        the<Input>().evResume();
    }
    // Whether somebody keeps the player's fingers off the screen.
    static bool isLocked() { return !the<ui::TouchDispatcher>().preDispatchTouch.empty(); }
    // Frames until it is so; false when that takes longer in the game's time.
    template <class Condition>
    bool until(Condition condition, double seconds = 30) {
        for (double end = machineLoop.now() + seconds; !condition(); frame())
            if (machineLoop.now() > end) return false;
        return true;
    }

    // Signs in; the error is empty on success.
    std::string signIn() {
        return answer([](auto done) { NetLogin::connectSever(1, [done] { NetLogin::login(done); }); });
    }
    std::string signIn(const std::string& name, const std::string& password) {
        return answer([&](auto done) {
            NetLogin::connectSever(1, [=] { NetLogin::loginUserPass(name, password, done); });
        });
    }
    Record reply; // of the last sign-in

    server::Player& player() { return *server->players().begin()->second; }

    // Makes a newcomer the player of level 5 that most tests are about.
    void settle() { settle(player()); }
    static void settle(server::Player& player) {
        const Record parts =
            Record::list({"10501001", "10502001", "10503001", "10504001", "10505001", "10506001"});
        player.record.set("lv", 5)
            .set("gem", 1000)
            .set("chip", 50000)
            .set("ticket", 20)
            .set("piece", 500)
            .set("current_cue", "10401001")
            .set("talkPacks", Record::list({"10301001"}));
        for (const char* lesson : {"17001001", "17102005"}) player.record.at("guide").set(lesson, true);
        player.record.set(
            "ownedCues",
            Record::list({Record::table(
                {{"id", "10401001"}, {"lv", 0}, {"exp", 0}, {"quality", 1}, {"equips", parts}})}));
    }

    // The commands that have reached the server since the last call.
    std::vector<std::string> takeCommands() {
        std::vector<std::string> commands;
        for (auto& request : server->received) commands.push_back(request["cmd"].text());
        server->received.clear();
        return commands;
    }

private:
    std::string answer(const std::function<void(NetLogin::Answer)>& ask) {
        std::optional<std::string> error;
        ask([&](const Record& err, const Record& answer) {
            error = err.text();
            reply = answer;
        });
        return until([&] { return error.has_value(); }) ? *error : "no answer";
    }
};
