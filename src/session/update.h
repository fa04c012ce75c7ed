#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "host/RtAgent.h"

// Keeps the files of the update cache in step with the update server: compares the server's index with what
// the cache holds and fetches what is older, two files at a time. Whatever is cut off, even by the end of the
// process, goes on where it was.
struct UpdateArgs {
    std::string localDir;                   // the update cache
    std::string localStartupDir = "res://"; // what is shipped
    std::string remoteDir;                  // the update server
    std::string indexFile = "index.txt";    // on the server and in the cache
    std::string revisionFile = "revision.txt";
    std::string localIndexFile;       // indexFile + ".local"
    std::string localIndexBackupFile; // localIndexFile + ".bak"
    std::string localIndexTempFile;   // localIndexFile + ".tmp"
    bool notUpdateIndex = false;      // works from the index of the last pass

    std::function<bool(const std::string& path)> filter; // which files; all when there is none
    std::function<void(int64_t revision)> onRevisionDone;
    std::function<void(int total, int outdated)> onIndexDone;
    std::function<void(const std::string& path)> onFileDone;
};

// One pass. The callback comes once, with an empty text on success.
void update(RtAgent& agent, UpdateArgs args, std::function<void(const std::string& error)> callback);

// Only asks for the server's revision.
void checkRev(RtAgent& agent, const UpdateArgs& args,
              std::function<void(const std::string& error, int64_t revision)> callback);

// The arguments with which this game updates.
UpdateArgs poolUpdate(const std::string& updateUrl);
