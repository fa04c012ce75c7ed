#pragma once

#include <fmt/core.h>

#include <cstdio>
#include <string>
#include <utility>

// For whoever develops the game or runs its server: print(stderr, "no {}\n", name). Unlike fmt's own, it does
// nothing where the output can't be written, for example to a full disk: that must not end what is going on.
template <class... Arguments>
void print(std::FILE* file, fmt::format_string<Arguments...> format, Arguments&&... arguments) {
    const std::string text = fmt::format(format, std::forward<Arguments>(arguments)...);
    std::fwrite(text.data(), 1, text.size(), file);
}
template <class... Arguments>
void print(fmt::format_string<Arguments...> format, Arguments&&... arguments) {
    ::print(stdout, format, std::forward<Arguments>(arguments)...);
}
