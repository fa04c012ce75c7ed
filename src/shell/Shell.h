#pragma once

#include <string>
#include <vector>

#include "host/App.h"
#include "launcher/Login.h"
#include "shell/Dialog_conectTips.h"
#include "shell/GameDirector.h"

// What stands behind every screen once the player has signed in: the sign of a lost connection, the wait for
// slow answers, the tips for errors, and the offer to update when the server has got newer files.
class Shell {
public:
    Shell();

    // By the debug configuration's mode; an unknown mode enters none.
    void enterFirstModule(const std::string& mode);

private:
    void listenToSession();
    void listenToRequests();
    void checkRevision();
    void updateGame();

    RtAgent agent_;
    Own<Dialog_conectTips> reconnecting_, waiting_;
    bool updating_ = false; // offered, or under way
    Own<Login> update_;
    Listeners listeners_;
};

// Adds the director, the audio, the requests and the shell itself to an App that has its session.
void addShell(App& app, std::vector<ModuleEntry> moudleList);
