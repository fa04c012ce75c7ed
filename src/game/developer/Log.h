#pragma once

#include <map>
#include <string>

#include "host/Files.h"
#include "host/Loop.h"

// The errors of the desktop build, in a file that outlives the run: each with the time at which it came, and
// in full only the first time. A file that has grown too long makes room; one before it is kept.
class Log {
public:
    static constexpr const char* uri = "data://orviklog.log";
    static constexpr size_t longest = size_t(1) << 20;

    Log(Files& files, Loop& loop);

    void write(const std::string& text);
    std::string load() const; // all that the file has
    void clear();

private:
    void failed(const std::string& where, const std::string& message);
    void append(const std::string& text);

    Files& files_;
    size_t size_;                     // of the file
    std::map<std::string, int> seen_; // the ids of errors, by place and message
    bool started_ = false;
    Listener reported_;
};
