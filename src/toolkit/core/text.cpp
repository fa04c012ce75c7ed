/*
 * Splits, decodes and escapes text, reads colours and prints records for debugging. The decoder
 * puts a question mark for a stray continuation byte, while the colour reader skips what is no
 * pair of hex digits and throws only if the number of pairs is wrong. Printing descends into
 * nested tables down to a given level.
 */
#include "toolkit/core/text.h"

#include <fmt/format.h>

#include <cctype>
#include <stdexcept>

#include "host/print.h"

std::vector<std::string> split(std::string_view text, std::string_view separator, bool trimEmpty) {
    std::vector<std::string> pieces;
    // With `<=`, a text that ends in a separator gives a last empty piece: `a,,b,` splits into a,
    // empty, b, empty, or with `trimEmpty` into a and b.
    for (size_t start = 0; start <= text.size();) {
        size_t end = std::min(text.find(separator, start), text.size());
        if (end > start || !trimEmpty) pieces.emplace_back(text.substr(start, end - start));
        start = end + separator.size();
    }
    return pieces;
}

std::vector<char32_t> utf8_2_unicode(std::string_view text) {
    std::vector<char32_t> codes;
    codes.reserve(text.size());
    // Past the end a byte reads as 0, so a sequence cut short doesn't read beyond the text.
    auto byte = [text](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0U; };
    auto more = [byte](size_t i) { return byte(i) & 63U; };
    for (size_t i = 0; i < text.size();) {
        unsigned lead = byte(i);
        if (lead >= 0xE0 && lead < 0xF0) {
            // Four bits of the lead and six of each follower: E4 BD A0 gives 4000 | F40 | 20 =
            // 4F60 in hex.
            codes.push_back((lead & 15U) << 12 | more(i + 1) << 6 | more(i + 2));
            i += 3;
        } else if (lead >= 0xC0 && lead < 0xE0) {
            codes.push_back((lead & 31U) << 6 | more(i + 1));
            i += 2;
        } else {
            codes.push_back(lead >= 0x80 && lead < 0xC0 ? U'?' : lead);
            i += 1;
        }
    }
    return codes;
}

std::string asWritten(std::string_view text) {
    std::string marked;
    // A bar is doubled, so `a|b` becomes `a||b`.
    for (char letter : text) marked.append(letter == '|' ? 2 : 1, letter);
    return marked;
}

Color parseColor(std::string_view text) {
    auto digit = [text](size_t i) {
        return i < text.size() && std::isxdigit(static_cast<unsigned char>(text[i]));
    };
    std::vector<double> values;
    for (size_t i = 0; i < text.size(); ++i) {
        // A digit without a partner is passed over: in `0xFF8000` the leading 0 is skipped, which
        // leaves FF, 80 and 00.
        if (!digit(i) || !digit(i + 1)) continue;
        values.push_back(std::stoi(std::string(text.substr(i, 2)), nullptr, 16) / 255.0);
        ++i;
    }
    if (values.size() == 3) return {values[0], values[1], values[2], 1};
    // Of four pairs the first is the alpha: `80FF0000` is red at about half opacity.
    if (values.size() == 4) return {values[1], values[2], values[3], values[0]};
    throw std::invalid_argument(fmt::format("{} is not a color string.", text));
}

// A text as it is; all else has one line in JSON.
static std::string valueText(const Record& value) {
    return value.isText() ? value.text() : writeJson(value);
}

static void printEntries(const Record& record, int level, int maxLevel) {
    // A table below the last level still shows its key, but not its entries.
    if (level > maxLevel) return;
    auto line = [&](const std::string& key, const Record& value) {
        print("{:{}}\t{}\t=\t{}\n", "", level * 4, key, value.isTable() ? "" : valueText(value));
        if (value.isTable()) printEntries(value, level + 1, maxLevel);
    };
    for (size_t i = 0; i < record.size(); ++i) line(fmt::format("[{}]", i + 1), record.items()[i]);
    for (auto& field : record.fields()) line(field.name(), field.value);
}

void printTable(const Record& record, int maxLevel) {
    if (record.isTable())
        printEntries(record, 1, maxLevel);
    else
        print("{}\n", valueText(record));
}

void warning(const std::string& message) {
    print(stderr, "Warning: {}\n", message);
}
