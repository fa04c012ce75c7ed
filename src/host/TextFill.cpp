// Numbers as text, and texts with placeholders.

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "host/Record.h"

// The bound keeps the cast within long long; infinity and NaN take the second form. Fourteen
// digits hide rounding noise, so 0.1 + 0.2 gives "0.3".
std::string numberText(double number) {
    // Whole numbers in full, others with what a double is sure of.
    if (number == std::floor(number) && std::abs(number) < 1e18)
        return fmt::format("{}", static_cast<long long>(number));
    return fmt::format("{:.14g}", number);
}

namespace {

struct Placeholder {
    bool left = false, zeros = false, plus = false;
    size_t width = 0;
    // -1 means that no precision was given, which is not the same as 0: "%.0f" writes no decimals,
    // "%f" writes six.
    int precision = -1;
    char kind = 0;
};

// Reads a placeholder behind its "%"; false: it is none, and the text stands for itself.
bool parse(std::string_view text, size_t& at, Placeholder& into) {
    // Capping after each digit keeps a long run from overflowing. Where no digit stands the result
    // is 0, so "%.f" has precision 0.
    auto number = [&] {
        size_t value = 0;
        while (at < text.size() && text[at] >= '0' && text[at] <= '9')
            value = std::min<size_t>(value * 10 + static_cast<size_t>(text[at++] - '0'), 99);
        return value;
    };
    for (; at < text.size() && std::string_view("-0+").find(text[at]) != std::string_view::npos; ++at) {
        if (text[at] == '-') into.left = true;
        if (text[at] == '0') into.zeros = true;
        if (text[at] == '+') into.plus = true;
    }
    into.width = number();
    if (at < text.size() && text[at] == '.') {
        ++at;
        into.precision = static_cast<int>(number());
    }
    if (at == text.size() || std::string_view("disfgxX%").find(text[at]) == std::string_view::npos)
        return false;
    into.kind = text[at++];
    return true;
}

// Writes the size of the number without its sign, so that shown() can put padding zeros between
// the two.
std::string digitsOf(const Placeholder& place, double value) {
    value = std::abs(value);
    switch (place.kind) {
        case 'f':
            return fmt::format("{:.{}f}", value, place.precision < 0 ? 6 : place.precision);
        case 'g':
            return fmt::format("{:.{}g}", value, place.precision < 0 ? 6 : place.precision);
        case 'x':
            // The cap keeps huge values, infinity included, within the range of the cast, which
            // also cuts off any fraction.
            return fmt::format("{:x}", static_cast<unsigned long long>(std::min(value, 1e18)));
        case 'X':
            return fmt::format("{:X}", static_cast<unsigned long long>(std::min(value, 1e18)));
        default: {
            // Without trunc the format would round: 2.7 has to give "2". The precision is the
            // least number of digits here, so "%.3d" writes 7 as "007".
            std::string digits = fmt::format("{:.0f}", std::trunc(value));
            size_t least = place.precision < 0 ? 0 : static_cast<size_t>(place.precision);
            return digits.size() < least ? std::string(least - digits.size(), '0') + digits : digits;
        }
    }
}

std::string shown(const Placeholder& place, const Record& argument) {
    std::string sign, body;
    // An argument that is nothing is written as its text, whatever kind the placeholder asks for.
    if (place.kind == 's' || argument.kind() == Record::Kind::nothing) {
        body =
            argument.kind() == Record::Kind::truth ? (argument.flag() ? "true" : "false") : argument.text();
        if (place.precision >= 0) body.resize(std::min(body.size(), static_cast<size_t>(place.precision)));
    } else {
        double number = argument.number();
        sign = std::signbit(number) && number != 0 ? "-" : place.plus ? "+" : "";
        body = digitsOf(place, number);
        size_t length = sign.size() + body.size();
        // For "%05d" and -42, sign and digits take three places, so two zeros go before the
        // digits: "-0042".
        if (place.zeros && !place.left && length < place.width) body.insert(0, place.width - length, '0');
    }
    std::string text = sign + body;
    if (text.size() < place.width) text.insert(place.left ? text.size() : 0, place.width - text.size(), ' ');
    return text;
}

} // namespace

// Each placeholder but "%%" uses up the next argument. Where the arguments run out a default
// Record stands in, and surplus ones are ignored.
std::string fill(std::string_view text, const std::vector<Record>& arguments) {
    std::string out;
    size_t next = 0;
    for (size_t at = 0; at < text.size();) {
        size_t percent = std::min(text.find('%', at), text.size());
        out += text.substr(at, percent - at);
        if (percent == text.size()) break;
        at = percent + 1;
        Placeholder place;
        // parse() has already moved past the flags and digits it read, so these are copied along:
        // "%5z" puts out "%5" here, and the next round copies the "z".
        if (!parse(text, at, place))
            out += text.substr(percent, at - percent);
        else if (place.kind == '%')
            out += '%';
        else
            out += shown(place, next < arguments.size() ? arguments[next] : Record()), ++next;
    }
    return out;
}
