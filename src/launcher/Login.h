#pragma once

#include <functional>
#include <string>

#include "host/Own.h"
#include "host/Record.h"
#include "host/RtAgent.h"
#include "launcher/Launcher.h"

// Signs the player in: asks whether the game is open, shows the notice, signs in by the build's channel,
// brings the files up to date and writes the account's records.
class Login : public Removable {
public:
    Login();
    void remove() override;

    Event<> evEntered; // the game can start

    // The update of all files, with its progress; a failure asks the player what to do.
    void startDownload(std::function<void()> callback);

private:
    void start(const std::string& name, const std::string& password);
    void serverAnswered(const Record& err, const Record& data);
    void tapDoor();
    void reset();

    void signIn();
    void signInAtStore(const std::string& channel);
    void signedIn(const Record& err, const Record& reply);
    void enterGame(const Record& reply);

    RtAgent agent_;
    Own<Launcher> launcher_;
    std::function<void()> closeNotice_;
    std::string name_, password_;
    int doorTaps_ = 0;
    bool isKlickEnough_ = false; // the door is open: the game opens for this device before its time
    bool signingIn_ = false;
    Listeners listeners_;
};
