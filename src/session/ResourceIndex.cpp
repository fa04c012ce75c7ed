/*
 * Reads and writes the text form of a resource index. readIndex() and readJournal() share
 * readLines() and differ only in whether the end line is required. Lines that don't parse are
 * skipped, and a path that occurs twice keeps its last revision.
 */
#include "session/ResourceIndex.h"

#include <fmt/core.h>

#include <algorithm>
#include <charconv>

namespace {

constexpr std::string_view endPath = "*end*";

struct Line {
    int64_t revision;
    std::string_view path;
};

// The returned path points into the given text, so it must be copied before that text goes.
std::optional<Line> readLine(std::string_view text) {
    while (text.ends_with('\r')) text.remove_suffix(1);
    size_t digits = std::min(text.find_first_not_of("0123456789"), text.size());
    auto revision = readRevision(text.substr(0, digits));
    // Needs a number, one blank and at least one more character. Only that one blank is cut off;
    // further ones belong to the path.
    if (!revision || digits + 1 >= text.size()) return {};
    char blank = text[digits];
    if (blank != ' ' && (blank < '\t' || blank > '\r')) return {};
    std::string_view path = text.substr(digits + 1);
    if (path.find('\r') != path.npos) return {};
    return Line{*revision, path};
}

// True when the end line was there.
bool readLines(std::string_view text, ResourceIndex& index) {
    // Text after the last line feed is not read, as it may be half a line. From "7 a\n8 b\n9 c"
    // the journal gets a and b, and readIndex() returns nothing.
    for (size_t end; (end = text.find('\n')) != text.npos; text.remove_prefix(end + 1)) {
        auto line = readLine(text.substr(0, end));
        if (!line) continue;
        if (line->path == endPath) return true;
        index[std::string(line->path)] = line->revision;
    }
    return false;
}

} // namespace

std::optional<int64_t> readRevision(std::string_view digits) {
    constexpr size_t mostDigits = 15; // exact in every kind of number
    int64_t revision = 0;
    // from_chars would accept a minus sign, so it is refused here. The limit on digits also rules
    // out an overflow.
    if (digits.empty() || digits.size() > mostDigits || digits.front() == '-') return {};
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), revision);
    if (end != digits.data() + digits.size()) return {};
    return revision;
}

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
    // The map is sorted by path, so equal indexes give the same text.
    for (auto& [path, revision] : index) text += indexLine(revision, path);
    return text += indexLine(0, endPath);
}
