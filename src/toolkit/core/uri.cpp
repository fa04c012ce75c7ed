#include "toolkit/core/uri.h"

#include <cctype>
#include <vector>

#include "toolkit/core/text.h"

namespace {

bool isWord(char c) {
    // The cast matters: isalnum is undefined for the negative values that a char may have.
    return std::isalnum(static_cast<unsigned char>(c));
}

// The length of a scheme with its "://", or 0.
size_t schemeLength(std::string_view uri) {
    size_t word = 0;
    while (word < uri.size() && (isWord(uri[word]) || uri[word] == '@')) ++word;
    return word > 0 && uri.substr(word, 3) == "://" ? word + 3 : 0;
}

// The length of the root that a URI starts with: "res://a.zip##/", "res://", "@data://", "/", or none.
size_t rootLength(std::string_view uri) {
    if (size_t mark = uri.rfind("##"); mark != uri.npos)
        return mark + (uri.substr(mark + 2, 1) == "/" ? 3 : 2);
    if (size_t scheme = schemeLength(uri)) return scheme;
    return uri.starts_with('/') ? 1 : 0;
}

std::string joined(const std::vector<std::string>& parts) {
    std::string text;
    for (auto& part : parts) {
        if (!text.empty()) text += '/';
        text += part;
    }
    return text;
}

} // namespace

bool uri::isabs(std::string_view uri) {
    return uri.starts_with('/') || (schemeLength(uri) > 0 && !uri.starts_with('@'));
}

uri::Parts uri::splitprotocol(std::string_view uri) {
    size_t scheme = schemeLength(uri);
    if (scheme == 0) return {};
    return {{std::string(uri.substr(0, scheme - 3)), std::string(uri.substr(scheme))}};
}

uri::Parts uri::splitarchieve(std::string_view uri) {
    size_t mark = uri.rfind("##");
    if (mark == uri.npos) return {};
    return {{std::string(uri.substr(0, mark)), std::string(uri.substr(mark + 2))}};
}

std::string uri::normalize(std::string_view uri) {
    size_t root = rootLength(uri);
    std::vector<std::string> kept;
    // The leading :: is needed, since uri::split would hide the splitter of text.h here. Empty
    // parts are dropped, so doubled slashes collapse.
    for (auto& part : ::split(uri.substr(root), "/", true)) {
        if (part == ".") continue;
        // A ".." takes back the last name kept. In "a/../../b" the first removes a, the second
        // finds nothing and stays, which gives "../b".
        if (part != "..")
            kept.push_back(std::move(part));
        else if (!kept.empty() && kept.back() != "..")
            kept.pop_back();
        else if (root == 0)
            kept.push_back(std::move(part)); // nobody climbs above a root
    }
    if (root == 0 && kept.empty()) return ".";
    // The archive's own path is normalised by recursion, with one "##" less each time. A slash
    // follows the mark even if the input had none.
    if (Parts parts = splitarchieve(uri)) return normalize(parts->first) + "##/" + joined(kept);
    return std::string(uri.substr(0, root)) + joined(kept);
}

std::string uri::join(std::initializer_list<std::string_view> segments) {
    std::string result = ".";
    for (std::string_view segment : segments) {
        if (!isabs(segment))
            (result += '/') += segment;
        else if (rootLength(segment) > 1)
            result = segment;
        else
            result = result.substr(0, rootLength(result)) + std::string(segment.substr(1));
    }
    return result;
}

std::string uri::normjoin(std::initializer_list<std::string_view> segments) {
    return normalize(join(segments));
}

std::pair<std::string, std::string> uri::split(std::string_view uri) {
    size_t root = rootLength(uri);
    size_t slash = uri.rfind('/');
    if (slash == uri.npos || slash < root)
        return {std::string(uri.substr(0, root)), std::string(uri.substr(root))};
    size_t end = slash;
    while (end > root && uri[end - 1] == '/') --end;
    return {std::string(uri.substr(0, end)), std::string(uri.substr(slash + 1))};
}

std::string uri::basename(std::string_view uri) {
    return split(uri).second;
}

std::string uri::dirname(std::string_view uri) {
    return split(uri).first;
}

std::pair<std::string, std::string> uri::splitext(std::string_view uri) {
    // A point at the very end starts no extension, nor does one of an archive's name.
    size_t at = uri.size() < 2 ? uri.npos : uri.find_last_of("./", uri.size() - 2);
    if (at == uri.npos || uri[at] == '/' || uri.find("##", at) != uri.npos) return {std::string(uri), {}};
    return {std::string(uri.substr(0, at)), std::string(uri.substr(at))};
}

std::string uri::extension(std::string_view uri) {
    return splitext(uri).second;
}

std::string uri::absolute(std::string_view uri) {
    return normjoin({"res://", uri});
}

std::string uri::reluri(std::string_view uri, std::string_view start) {
    std::string to = absolute(uri), from = absolute(start);
    size_t root = rootLength(to);
    if (to.substr(0, root) != from.substr(0, rootLength(from))) return to;
    auto there = ::split(to.substr(root), "/", true), here = ::split(from.substr(root), "/", true);
    size_t common = 0;
    while (common < there.size() && common < here.size() && there[common] == here[common]) ++common;
    std::vector<std::string> steps(here.size() - common, "..");
    steps.insert(steps.end(), there.begin() + static_cast<std::ptrdiff_t>(common), there.end());
    return steps.empty() ? "." : joined(steps);
}
