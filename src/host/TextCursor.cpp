#include "host/TextCursor.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <limits>

bool TextCursor::takeNumber(double& number) {
    const char* from = at_;
    bool negative = take('-');
    if (!negative) take('+');
    const char* digits = at_;
    // Nearly every number is a short whole one.
    int64_t whole = 0;
    while (at_ != end_ && *at_ >= '0' && *at_ <= '9' && at_ - digits < 18)
        whole = whole * 10 + (*at_++ - '0');
    char after = peek();
    if (at_ != digits && after != '.' && after != 'e' && after != 'E' && !(after >= '0' && after <= '9')) {
        number = negative ? -static_cast<double>(whole) : static_cast<double>(whole);
        return true;
    }
    double size = 0;
    auto [stop, problem] = std::from_chars(digits, end_, size);
    if (problem == std::errc::invalid_argument || stop == digits || *digits == '-' || *digits > '9') {
        at_ = from;
        return false;
    }
    if (problem == std::errc::result_out_of_range) {
        // Beyond the greatest number, or nearer to 0 than the smallest.
        std::string_view text(digits, static_cast<size_t>(stop - digits));
        bool tiny = text.find("e-") != text.npos || text.find("E-") != text.npos || text.starts_with("0.");
        size = tiny ? 0 : std::numeric_limits<double>::infinity();
    }
    at_ = stop;
    number = negative ? -size : size;
    return true;
}

std::string TextCursor::failure(std::string_view what) const {
    return fmt::format("line {}: {}", 1 + std::count(start_, at_, '\n'), what);
}
