#pragma once

#include <map>
#include <string>
#include <utility>

#include "host/Files.h"
#include "host/RtAgent.h"

// The player's records on this device, one file each, in named folders of which one is current. What has to
// stay secret of the account record `user` lies in the protected store and is joined when it is read. What a
// full disk refuses is kept, and written as soon as there is room.
class Cache {
public:
    explicit Cache(Files& files) : files_(files), secrets_(files), agent_(RtAgent::root(), "cache") {}

    void setPath(const std::string& folder); // makes the folder current, and when missing
    const std::string& folder() const { return folder_; }

    Record getData(const std::string& name) const; // empty when there is none
    void saveData(const std::string& name, const Record& record);
    void saveValueWithKey(const std::string& name, const std::string& key, Record value);

    // An account's id as its folder: a whole number or a plain word; empty for anything else, since the id
    // comes from the server.
    static std::string accountFolder(const Record& uid);

private:
    using Place = std::pair<std::string, std::string>; // folder and name
    static std::string uri(const Place& place);
    void save();
    std::string write(const Place& place, const Record& record) const; // the error

    Files& files_;
    Secrets secrets_;
    RtAgent agent_;
    std::string folder_;
    std::map<Place, Record> unsaved_;
};
