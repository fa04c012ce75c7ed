#pragma once

#include <string>
#include <string_view>

// Bytes that are no UTF-8 come out as U+FFFD, one each.
std::u32string decodeUtf8(std::string_view text);
std::string encodeUtf8(std::u32string_view text);
