#include "session/limitString.h"

#include "host/Utf8.h"

namespace {

bool isAllowed(char32_t c) {
    return (c >= 0x4e00 && c <= 0x9fbf) || (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') ||
           (c >= 'a' && c <= 'z');
}

} // namespace

std::string limitString(std::string_view text) {
    if (text.empty()) return "310204";
    int characters = 0;
    for (size_t at = 0; at < text.size(); ++characters) {
        unsigned char first = text[at];
        at += first > 128 ? 3 : 1; // a Chinese character has three bytes
    }
    if (characters > 6) return "310203";
    for (char32_t c : decodeUtf8(text))
        if (!isAllowed(c)) return "310202";
    return "310200";
}
