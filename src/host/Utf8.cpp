/*
 * Converts between UTF-8 and code points. Decoding checks a sequence as a whole; if it is broken,
 * only its first byte becomes U+FFFD and reading goes on at the next one. Encoding picks one to
 * four bytes by the size of the code and checks nothing.
 */
#include "host/Utf8.h"

std::u32string decodeUtf8(std::string_view text) {
    std::u32string codes;
    for (size_t i = 0; i < text.size();) {
        auto byte = [&](size_t k) {
            // The 0 behind the end is no continuation byte, so a sequence cut off there counts as
            // broken.
            return i + k < text.size() ? static_cast<unsigned char>(text[i + k]) : 0u;
        };
        unsigned first = byte(0);
        size_t length = first < 0x80       ? 1
                        : first >> 5 == 6  ? 2
                        : first >> 4 == 14 ? 3
                        : first >> 3 == 30 ? 4
                                           : 0;
        // The shift leaves the payload bits of the first byte: for length 3, 0x7f becomes 0x0f.
        char32_t code = length == 1 ? first : length ? first & (0x7fu >> length) : 0xfffd;
        for (size_t k = 1; k < length; ++k) {
            if (byte(k) >> 6 != 2) {
                code = 0xfffd;
                length = 1;
                break;
            }
            code = code << 6 | (byte(k) & 0x3f);
        }
        constexpr char32_t least[] = {0, 0, 0x80, 0x800, 0x10000}; // shorter ones are written in fewer bytes
        // The bytes c0 80 would give 0, which is below 0x80, and are refused. The shifted 0x1b
        // matches the surrogates, U+D800 to U+DFFF.
        if (code < least[length] || (code >> 11 == 0x1b) || code > 0x10ffff) {
            code = 0xfffd;
            length = 1;
        }
        codes += code;
        i += length ? length : 1;
    }
    return codes;
}

std::string encodeUtf8(std::u32string_view text) {
    std::string bytes;
    auto add = [&](char32_t byte) { bytes += static_cast<char>(byte); };
    for (char32_t code : text) {
        if (code < 0x80) {
            add(code);
            continue;
        }
        if (code < 0x800) {
            add(0xc0 | code >> 6);
        } else {
            if (code < 0x10000) {
                add(0xe0 | code >> 12);
            } else {
                add(0xf0 | code >> 18);
                add(0x80 | (code >> 12 & 0x3f));
            }
            // U+20AC passes here as its second byte: e2, 82, ac.
            add(0x80 | (code >> 6 & 0x3f));
        }
        add(0x80 | (code & 0x3f));
    }
    return bytes;
}
