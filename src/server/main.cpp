// The game, gate and update server of this machine: pool-server [FOLDER], where the players are kept.

#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <thread>

#include "host/App.h"
#include "host/Loop.h"
#include "host/print.h"
#include "server/GameServer.h"
#include "server/UpdateServer.h"

namespace {
volatile std::sig_atomic_t ended = 0;
}

int main(int count, char** arguments) try {
    std::filesystem::path folder = count > 1 ? arguments[1] : "build/server";
    App app;
    Loop& loop = app.add<Loop>();
    server::GameServer::Options options;
    options.folder = folder;
    options.firstIsGM = true;
    app.add<server::GameServer>(options);
    app.add<server::UpdateServer>(folder / "update");
    for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { ended = 1; });
    std::signal(SIGPIPE, SIG_IGN);
    print("ready\n");
    std::fflush(stdout);
    ::dup2(STDERR_FILENO, STDOUT_FILENO); // whoever has read this line needn't read on

    using Clock = std::chrono::steady_clock;
    auto step = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(Loop::step));
    for (auto next = Clock::now(); !ended;) {
        loop.advance();
        // After a stall the matches go on where they were: whoever's turn begins then has all of its time.
        next = std::max(next + step, Clock::now() - 5 * step);
        std::this_thread::sleep_until(next);
    }
} catch (const std::exception& error) {
    print(stderr, "{}\n", error.what());
    return 1;
}
