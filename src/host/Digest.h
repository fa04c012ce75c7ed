#pragma once

#include <string>
#include <string_view>

// In hexadecimal digits, lower case.
std::string sha1(std::string_view bytes);
// For a password that is kept to be compared: slow to guess, and another one with every salt.
std::string slowDigest(std::string_view password, std::string_view salt);
