#include "game/developer/Log.h"

#include <fmt/core.h>

#include "host/Device.h"
#include "host/print.h"

namespace {

std::string now() {
    const auto t = device::localTime();
    return fmt::format("{}-{:02}-{:02} {:02}:{:02}:{:02}", t[0], t[1], t[2], t[3], t[4], t[5]);
}

} // namespace

Log::Log(Files& files, Loop& loop)
    : files_(files),
      size_(load().size()),
      reported_(loop.evError.add(
          [this](const std::string& where, const std::string& message) { failed(where, message); })) {}

std::string Log::load() const {
    auto text = files_.read(uri);
    return text ? *text : "";
}

void Log::clear() {
    files_.remove(uri);
    size_ = 0;
    started_ = true; // the run goes on
}

void Log::write(const std::string& text) {
    append(fmt::format("\n{}    {}", now(), text));
}

void Log::append(const std::string& text) {
    if (size_ > longest) {
        files_.rename(uri, std::string(uri) + ".old");
        size_ = 0;
        started_ = false;
    }
    std::string entry = text;
    if (!std::exchange(started_, true)) entry = "\n\n---------start:" + now() + "--------------------" + text;
    files_.append(uri, entry); // where it can't be written, the error has been printed all the same
    size_ += entry.size();
}

void Log::failed(const std::string& where, const std::string& message) {
    write("ERROR:  " + message);
    const auto [seen, isNew] = seen_.emplace(where + message, int(seen_.size()) + 1);
    const std::string line =
        fmt::format("{}{}", isNew ? "ERROR ID:" : "ERROR,find the same error,ID:", seen->second);
    write(line);
    print("{}\n", line);
    if (isNew) write(where);
}
