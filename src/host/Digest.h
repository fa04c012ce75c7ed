#pragma once

#include <string>
#include <string_view>

std::string sha1(std::string_view bytes); // 40 hexadecimal digits, lower case
