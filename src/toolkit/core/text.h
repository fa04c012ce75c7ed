#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "host/Geometry.h"
#include "host/Record.h"

std::vector<std::string> split(std::string_view text, std::string_view separator, bool trimEmpty = false);

// The code points of a UTF-8 text. What is none becomes a question mark; four-byte characters, which no font
// of the game has, give their lead byte and three question marks.
std::vector<char32_t> utf8_2_unicode(std::string_view text);

// What other people wrote, for a text that shows it letter for letter: a bar begins a colour mark.
std::string asWritten(std::string_view text);

// "AARRGGBB" or "RRGGBB", with anything between the digits: "#a1 95 f7". Throws for other texts.
Color parseColor(std::string_view text);

// Prints a record and what it holds, down to a level: for answers of the server.
void printTable(const Record& record, int maxLevel = 6);
void warning(const std::string& message);
