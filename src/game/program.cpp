#include "game/program.h"

#include <csignal>
#include <cstdio>
#include <exception>

#include "game/account.h"
#include "game/moudleList.h"
#include "host/FrameRate.h"
#include "host/Host.h"
#include "host/print.h"
#include "launcher/StartUp.h"
#include "session/Cache.h"
#include "shell/Shell.h"
#include "toolkit/Toolkit.h"

int runProgram(const Build& build) try {
    std::signal(SIGPIPE, SIG_IGN);            // whoever reads the log may go
    std::setvbuf(stdout, nullptr, _IOLBF, 0); // a log shows what came before a crash
    App app;
    Host& host = app.add<Host>(app, Host::Options{});
    auto& config = app.add<BuildConfig>(BuildConfig::read(app.get<Files>()));
    build.configure(config);
    addToolkit(app, config.MUTE);
    app.add<Cache>(app.get<Files>());
    app.add<FrameRate>(app.get<Display>());
    build.begin();
    app.add<StartUp>([&] {
        addAccount(app);
        addShell(app, moudleList());
        build.enterGame();
        app.get<Shell>().enterFirstModule(config.debugcfg.mode);
    });
    return host.run();
} catch (const std::exception& error) {
    print(stderr, "{}\n", error.what());
    return 1;
}
