#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

// Takes file names apart and puts them together: `res://` for what is shipped, `data://` for the writable
// store, a leading "@" for the exact file, or a path relative to another file. "##" leads into an archive:
// "res://sounds.zip##/hit.ogg". Texts only; no file is touched.
namespace uri {

bool isabs(std::string_view uri);
using Parts = std::optional<std::pair<std::string, std::string>>;
Parts splitprotocol(std::string_view uri); // around "://"
Parts splitarchieve(std::string_view uri); // the archive and its member, around the last "##"
std::string normalize(std::string_view uri);
std::string join(std::initializer_list<std::string_view> segments); // not normalised
std::string normjoin(std::initializer_list<std::string_view> segments);
std::pair<std::string, std::string> split(std::string_view uri); // at the last separator
std::string basename(std::string_view uri);
std::string dirname(std::string_view uri);
std::pair<std::string, std::string> splitext(std::string_view uri); // the extension with its dot
std::string extension(std::string_view uri);
std::string absolute(std::string_view uri); // under res:// unless it has a root of its own
std::string reluri(std::string_view uri, std::string_view start = "res://");

} // namespace uri
