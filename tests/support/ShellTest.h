#pragma once

#include <string>
#include <utility>
#include <vector>

#include "session/BuildConfig.h"
#include "session/Cache.h"
#include "session/Session.h"
#include "shell/Shell.h"
#include "support/ToolkitTest.h"

// A ToolkitTest with the shell, as after the sign-in, but without a server.
//     stand<Dialog_pushTips>(tips);
//     play(1);
//     look("toast");
class ShellTest : public ToolkitTest {
protected:
    explicit ShellTest(std::vector<ModuleEntry> modules = {}) : director(start(std::move(modules))) {}

    // Only who looks needs a picture.
    void frame() override {
        loop.moveClock();
        input.dispatch(loop.now());
        loop.runAgents();
        loop.freeBuried();
    }
    void look(const std::string& name) {
        host.frame();
        savePicture("shell/" + name);
    }

    GameDirector& director;

private:
    GameDirector& start(std::vector<ModuleEntry> modules) {
        app.add<BuildConfig>();
        app.add<Cache>(files);
        app.add<Session>(app.get<BuildConfig>());
        addShell(app, std::move(modules));
        return the<GameDirector>();
    }
};
