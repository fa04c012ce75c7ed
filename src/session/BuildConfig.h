#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "host/Files.h"

// What the build decides, from the record data/programData/general/buildConfig, and what start-up finds out.
// The record is the players'; `game/developer/main.cpp` tells how the developer's build differs.
struct BuildConfig {
    std::string CHANNAL = "GUEST"; // the way to sign in: GUEST, LOGIN, XIAOMI or UC
    std::string updateUrl;         // the update server, ending in "/"
    bool NO_UPDATE = false;        // neither update passes nor revision checks
    bool NO_LOGO = false;
    bool MUTE = false; // no sound at all, whatever the player's options say

    struct Server {
        std::string gate; // host:port
        std::string label;
        int status = 0;
    };
    std::vector<Server> servers;

    struct Debug {
        std::string mode = "normal"; // the first module after the login screen
        int severID = 1;             // which of the servers, from 1
        bool isRegister = false;     // an unknown account name is registered
        bool isLoading = true;       // loading screens preload their target's resources
        bool DEBUG_PRAISE = false;   // after each shot all balls can be placed by hand, to try praise
        // Only the developer's build sets these:
        bool developer = false;         // the GM panel, the monitors, their keys, and the log of messages
        std::vector<std::string> tools; // more of them: "log", "time", "connTest"
        std::string testLogin;          // what the panel's test sends in place of a store's sign-in
    } debugcfg;

    int64_t revision = 0; // of the resources: what the last update pass reported

    static BuildConfig read(Files& files);
};
