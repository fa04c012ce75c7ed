/*
 * Reads numbers at the cursor and builds messages that name the line. takeNumber() tries a plain
 * integer loop first and leaves everything else to strtod; where no number stands, the cursor goes
 * back to where it was.
 */
#include "host/TextCursor.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>

bool TextCursor::takeNumber(double& number) {
    const char* from = at_;
    bool negative = take('-');
    if (!negative) take('+');
    const char* digits = at_;
    // Nearly every number is a short whole one.
    int64_t whole = 0;
    // Eighteen digits fit into an int64_t; a nineteenth ends the loop and sends the number through
    // strtod.
    while (at_ != end_ && *at_ >= '0' && *at_ <= '9' && at_ - digits < 18)
        whole = whole * 10 + (*at_++ - '0');
    char after = peek();
    if (at_ != digits && after != '.' && after != 'e' && after != 'E' && !(after >= '0' && after <= '9')) {
        number = negative ? -static_cast<double>(whole) : static_cast<double>(whole);
        return true;
    }
    // std::from_chars is not there for doubles in every phone's library.
    static constexpr auto parts = set("0123456789.eE+-");
    // One sign is already taken, so a second one, as in "--5", must not be read by strtod as part
    // of the number.
    const bool signedTwice = after == '+' || after == '-';
    at_ = digits;
    const std::string text(takeWhile(parts));
    char* stop = nullptr;
    const double size = std::strtod(text.c_str(), &stop);
    if (stop == text.c_str() || signedTwice) {
        at_ = from;
        return false;
    }
    // strtod may stop before the copied run ends: of "1.5-2" it reads "1.5", and the cursor is
    // left on the "-".
    at_ = digits + (stop - text.c_str());
    number = negative ? -size : size;
    return true;
}

std::string TextCursor::failure(std::string_view what) const {
    return fmt::format("line {}: {}", 1 + std::count(start_, at_, '\n'), what);
}
