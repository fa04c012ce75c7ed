#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>

#include "host/Record.h"

// Files by URI: `res://` for what is shipped, `data://` for the writable store, which the system never
// purges. A leading "@" names the exact file; every other name passes the resource filter first. No URI
// leaves its root: one that tries is like a missing file.
class Files {
public:
    // Empty paths: the made resources of this build, and the player's own data folder.
    explicit Files(std::filesystem::path resources = {}, std::filesystem::path data = {});

    // What the filter answers: the URI to open, and the scale of that variant (0: no candidate was found).
    struct Found {
        std::string uri;
        double scale = 0;
    };
    using Filter = std::function<Found(std::string_view uri)>;
    void setFilter(Filter filter) { filter_ = std::move(filter); }
    Found find(std::string_view uri) const;
    // How much finer the variant that stands for it is than the plain one.
    double scale(std::string_view uri) const;

    Result<std::string> read(std::string_view uri) const;
    // What `parse` makes of a shipped file's bytes: a `Result`. What an update has put in its place counts
    // only where it can be read.
    template <class Parse>
    std::invoke_result_t<Parse, const std::string&> readAs(std::string_view uri, Parse parse) const {
        using Made = std::invoke_result_t<Parse, const std::string&>;
        auto readAt = [&](std::string_view place) {
            auto bytes = read(place);
            return bytes ? parse(*bytes) : Made::failure(bytes.error());
        };
        Made made = readAt(uri);
        return made || !isReplaced(uri, made.error()) ? made : readAt("@" + std::string(uri));
    }
    // The same for the simplest kind.
    Result<Record> record(std::string_view uri) const;
    // An update's file stands in the place of the shipped one; says that this is `problem`.
    bool isReplaced(std::string_view uri, std::string_view problem) const;
    // A record that this device alone has: empty when it is missing; a damaged one is kept as ".bad".
    Record readOwn(std::string_view uri) const;
    // Replaces the whole file or leaves the old one: temporary file, sync, rename. Empty text on success.
    // Missing folders are made; only `data://` can be written.
    std::string write(std::string_view uri, std::string_view bytes, bool onlyForOwner = false) const;
    std::string append(std::string_view uri, std::string_view bytes) const;
    bool exists(std::string_view uri) const;
    bool makeDirectory(std::string_view uri) const;
    bool remove(std::string_view uri) const;
    bool rename(std::string_view from, std::string_view to) const;
    std::vector<std::string> list(std::string_view folderUri) const; // names, sorted

    // Where the URI lies, after the filter; empty when it leaves its root.
    std::filesystem::path path(std::string_view uri) const;

    // Data by dotted name, "data.templateData.city.city_10201001": read once per process, from the update
    // cache first, then from what is shipped. Failures are not kept.
    Result<RecordPtr> data(std::string_view dottedName);

    // The extension of every record file: layouts, templates, account files.
    static constexpr const char* recordExtension = ".rec";

private:
    std::filesystem::path exactPath(std::string_view uri) const;
    std::filesystem::path writablePath(std::string_view uri) const;

    std::filesystem::path resources_, data_;
    Filter filter_;
    std::map<std::string, RecordPtr, std::less<>> loaded_;
};

// Secrets of an account, in a file that only its owner can read.
class Secrets {
public:
    explicit Secrets(Files& files) : files_(files) {}
    Record read(const std::string& account) const;
    bool write(const std::string& account, const Record& secrets) const;

private:
    static std::string uri(const std::string& account);
    Files& files_;
};
