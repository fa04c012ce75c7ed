#include "session/Cache.h"

#include <fmt/core.h>

#include <algorithm>
#include <cmath>

#include "host/print.h"

namespace {
constexpr const char* secretKeys[] = {"sid", "password"};
constexpr double untilNextTry = 30; // seconds

bool isPlain(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-';
}
} // namespace

std::string Cache::accountFolder(const Record& uid) {
    if (uid.isNumber()) {
        double number = uid.number();
        bool exact = number == std::floor(number) && std::abs(number) <= 9007199254740992;
        return exact ? fmt::format("{:.0f}", number) : "";
    }
    std::string name = uid.isText() ? uid.text() : "";
    return std::all_of(name.begin(), name.end(), isPlain) ? name : "";
}

std::string Cache::uri(const Place& place) {
    return "@data://" + place.first + "/" + place.second + Files::recordExtension;
}

void Cache::setPath(const std::string& folder) {
    folder_ = folder;
    if (!files_.exists("@data://" + folder)) files_.makeDirectory("@data://" + folder);
    print("current folder: {}\n", folder);
}

Record Cache::getData(const std::string& name) const {
    const Place place{folder_, name};
    if (auto kept = unsaved_.find(place); kept != unsaved_.end()) return kept->second;
    Record record = files_.readOwn(uri(place));
    if (name == "user") {
        Record secrets = secrets_.read(folder_);
        for (auto key : secretKeys)
            if (secrets.has(key)) record.set(key, secrets[key]);
    }
    return record;
}

void Cache::saveData(const std::string& name, const Record& record) {
    unsaved_[{folder_, name}] = record;
    save();
}

void Cache::save() {
    std::erase_if(unsaved_, [this](const auto& kept) {
        const std::string error = write(kept.first, kept.second);
        print("{}\n", error.empty() ? "save success" : error);
        return error.empty();
    });
    agent_.clear();
    if (!unsaved_.empty()) agent_.wait(untilNextTry, [this] { save(); });
}

std::string Cache::write(const Place& place, const Record& record) const {
    Record open = record;
    if (place.second == "user") {
        Record secrets = Record::table();
        for (auto key : secretKeys) {
            if (!record.has(key)) continue;
            secrets.set(key, record[key]);
            open.set(key, {});
        }
        if (!secrets_.write(place.first, secrets)) return "the account's secrets could not be saved";
    }
    return files_.write(uri(place), writeRecord(open));
}

void Cache::saveValueWithKey(const std::string& name, const std::string& key, Record value) {
    Record record = getData(name);
    record.set(key, std::move(value));
    saveData(name, record);
}
