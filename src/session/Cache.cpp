#include "session/Cache.h"

#include <fmt/core.h>

#include <algorithm>
#include <cmath>

namespace {
constexpr const char* secretKeys[] = {"sid", "password"};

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

std::string Cache::uri(const std::string& name) const {
    return "@data://" + folder_ + "/" + name + Files::recordExtension;
}

void Cache::setPath(const std::string& folder) {
    folder_ = folder;
    if (!files_.exists("@data://" + folder)) files_.makeDirectory("@data://" + folder);
    fmt::print("current folder: {}\n", folder);
}

Record Cache::getData(const std::string& name) const {
    Record record = files_.readOwn(uri(name));
    if (name == "user") {
        Record secrets = secrets_.read(folder_);
        for (auto key : secretKeys)
            if (secrets.has(key)) record.set(key, secrets[key]);
    }
    return record;
}

void Cache::saveData(const std::string& name, const Record& record) const {
    Record open = record;
    if (name == "user") {
        Record secrets = Record::table();
        for (auto key : secretKeys) {
            if (!record.has(key)) continue;
            secrets.set(key, record[key]);
            open.set(key, {});
        }
        if (!secrets_.write(folder_, secrets)) fmt::print("the account's secrets could not be saved\n");
    }
    std::string error = files_.write(uri(name), writeRecord(open));
    fmt::print("{}\n", error.empty() ? "save success" : error);
}

void Cache::saveValueWithKey(const std::string& name, const std::string& key, Record value) const {
    Record record = getData(name);
    record.set(key, std::move(value));
    saveData(name, record);
}
