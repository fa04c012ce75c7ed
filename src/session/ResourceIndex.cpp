#include "session/ResourceIndex.h"

#include <fmt/core.h>

#include <algorithm>
#include <charconv>

namespace {

constexpr std::string_view endPath = "*end*";
constexpr size_t mostDigits = 15; // revisions are exact numbers everywhere

struct Line {
    int64_t revision;
    std::string_view path;
};

std::optional<Line> readLine(std::string_view text) {
    while (text.ends_with('\r')) text.remove_suffix(1);
    size_t digits = std::min(text.find_first_not_of("0123456789"), text.size());
    if (digits == 0 || digits > mostDigits || digits + 1 >= text.size()) return {};
    char blank = text[digits];
    if (blank != ' ' && (blank < '\t' || blank > '\r')) return {};
    Line line{0, text.substr(digits + 1)};
    if (line.path.find('\r') != line.path.npos) return {};
    std::from_chars(text.data(), text.data() + digits, line.revision);
    return line;
}

// True when the end line was there.
bool readLines(std::string_view text, ResourceIndex& index) {
    for (size_t end; (end = text.find('\n')) != text.npos; text.remove_prefix(end + 1)) {
        auto line = readLine(text.substr(0, end));
        if (!line) continue;
        if (line->path == endPath) return true;
        index[std::string(line->path)] = line->revision;
    }
    return false;
}

} // namespace

std::optional<ResourceIndex> readIndex(std::string_view text) {
    ResourceIndex index;
    if (!readLines(text, index)) return {};
    return index;
}

ResourceIndex readJournal(std::string_view text) {
    ResourceIndex index;
    readLines(text, index);
    return index;
}

std::string indexLine(int64_t revision, std::string_view path) {
    return fmt::format("{} {}\n", revision, path);
}

std::string writeIndex(const ResourceIndex& index) {
    std::string text;
    for (auto& [path, revision] : index) text += indexLine(revision, path);
    return text += indexLine(0, endPath);
}
