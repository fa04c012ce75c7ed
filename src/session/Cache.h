#pragma once

#include <string>

#include "host/Files.h"

// The player's records on this device, one file each, in named folders of which one is current. What has to
// stay secret of the account record `user` lies in the protected store and is joined when it is read.
class Cache {
public:
    explicit Cache(Files& files) : files_(files), secrets_(files) {}

    void setPath(const std::string& folder); // makes the folder current, and when missing
    const std::string& folder() const { return folder_; }

    Record getData(const std::string& name) const; // empty when there is none
    void saveData(const std::string& name, const Record& record) const;
    void saveValueWithKey(const std::string& name, const std::string& key, Record value) const;

    // An account's id as its folder: a whole number or a plain word; empty for anything else, since the id
    // comes from the server.
    static std::string accountFolder(const Record& uid);

private:
    std::string uri(const std::string& name) const;

    Files& files_;
    Secrets secrets_;
    std::string folder_;
};
