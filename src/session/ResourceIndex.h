#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

// The revision of each file, as a text of lines "revision path" that ends with "0 *end*".
using ResourceIndex = std::map<std::string, int64_t>;

std::optional<int64_t> readRevision(std::string_view digits);

// Nothing when the end line is missing: the text was cut off.
std::optional<ResourceIndex> readIndex(std::string_view text);
std::string writeIndex(const ResourceIndex& index);

// The lines that were written whole; needs no end line.
ResourceIndex readJournal(std::string_view text);
std::string indexLine(int64_t revision, std::string_view path);
