/*
 * Walks through every record below the resource directory and reports files and sprite frames that
 * are named there but don't exist. A Missing object goes through one record; what it can't find is
 * gathered in one shared map, and the test turns that map into failures at the end.
 */
#include "host/Record.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <set>

namespace {

namespace fs = std::filesystem;

const fs::path made = RESOURCE_DIR;

std::string contents(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

fs::path fileOf(std::string_view uri) {
    return made / uri.substr(std::string_view("res://").size());
}

const std::set<std::string>& framesOf(const std::string& sheet) {
    static std::map<std::string, std::set<std::string>> sheets;
    auto [at, fresh] = sheets.try_emplace(sheet);
    if (fresh) {
        std::string text = contents(fileOf(sheet)), open = "<key>",
                    close = "</key>\n<dict>\n<key>frame</key>";
        // Reads the sheet as plain text: a key directly followed by a dict that opens with frame
        // is a frame name. It relies on these exact line breaks without indentation. A sheet that
        // can't be read gives no names, so each frame asked of it counts as missing.
        for (size_t end = 0; (end = text.find(close, end)) != text.npos; ++end) {
            size_t start = text.rfind(open, end) + open.size();
            at->second.insert(text.substr(start, end - start));
        }
    }
    return at->second;
}

// Every file and frame that records name but that is not there, with the first record that names it.
class Missing {
public:
    explicit Missing(std::string record) : record_(std::move(record)) {}

    // Goes down through lists and named fields alike. Pictures are checked at the table that names
    // them, since the path and the name stand in separate fields there.
    void look(const Record& value) {
        if (const std::string* text = value.textIf()) return lookAt(*text);
        if (!value.isTable()) return;
        for (const Record& sprite : value["sprite"].items()) picture(value["path"].text(), sprite.text());
        if (value["Type"].text() == "PlistSubImage") picture(value["Plist"].text(), value["Path"].text());
        for (const Record& item : value.items()) look(item);
        for (const auto& field : value.fields()) look(field.value);
    }

    static inline std::map<std::string, std::string> found;

private:
    void lookAt(const std::string& text) {
        if (text.ends_with(".rec")) return; // a layout comes with its screen
        if (text.starts_with("res://") && fs::path(text).has_extension()) need(fileOf(text), text);
        // A bare sound name may mean either directory; it counts as missing only when neither has
        // it.
        if (text.ends_with(".ogg") && text.find('/') == text.npos && !fs::exists(made / "audio/music" / text))
            need(made / "audio/sound" / text, text);
    }
    void picture(const std::string& path, std::string name) {
        if (name.empty() || name == "无" || !path.starts_with("res://")) return; // "无": no picture
        if (!fs::path(name).has_extension()) name += ".png";                     // as guides name their pages
        // The path is joined to the name as it is, so a directory has to end in a slash: image/
        // and a give image/a.png.
        if (!path.ends_with(".plist"))
            need(fileOf(path + name), path + name);
        else if (!framesOf(path).contains(name))
            miss(path + ": " + name);
    }
    void need(const fs::path& file, const std::string& name) {
        if (!fs::exists(file)) miss(name);
    }
    void miss(const std::string& name) { found.try_emplace(name, record_); }

    std::string record_;
};

// Templates, sound maps, lists of sheets and layouts may only name what the build makes.
TEST(Resources, WhatRecordsNameExists) {
    int records = 0;
    for (const auto& file : fs::recursive_directory_iterator(made)) {
        if (file.path().extension() != ".rec") continue;
        auto record = readRecord(contents(file.path()));
        ASSERT_TRUE(record) << file.path() << ": " << record.error();
        Missing(fs::relative(file.path(), made)).look(*record);
        ++records;
    }
    // Without this an empty or wrong directory would pass, as nothing would be missing.
    EXPECT_GT(records, 100);
    for (const auto& [name, record] : Missing::found) ADD_FAILURE() << name << " (" << record << ")";
}

} // namespace
