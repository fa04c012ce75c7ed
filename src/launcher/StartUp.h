#pragma once

#include <functional>

#include "host/Own.h"
#include "host/RtAgent.h"
#include "launcher/Login.h"
#include "session/ResourceFilter.h"

// From the first frame to the signed-in player: the splash, under which the files of the login screen are
// brought up to date, the logo, the login screen. Then it calls `enterGame`.
class StartUp {
public:
    explicit StartUp(std::function<void()> enterGame);

private:
    void showSplash();
    void updateBoot();
    void useUpdates();
    void showLogo();
    void openLogin();
    void leaveLogin();

    RtAgent agent_;
    std::function<void()> enterGame_;
    ResourceFilter filter_;
    Own<Login> login_;
    Listener entered_;
};
