#include "launcher/createTextView.h"

#include "host/App.h"
#include "host/Display.h"
#include "host/Utf8.h"

namespace {

struct FieldSizes {
    double width = 210, height = 42, fontSize = 24;
};

bool isAllowed(char32_t c) {
    return (c >= 0x4e00 && c <= 0x9fbf) || (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') ||
           (c >= 'a' && c <= 'z');
}

} // namespace

Own<TextField> displayTextView(double x, double y, std::optional<double> width, std::optional<double> height,
                               std::optional<double> fontSize) {
    auto& sizes = theOrNew<FieldSizes>();
    sizes.width = width.value_or(sizes.width);
    sizes.height = height.value_or(sizes.height);
    sizes.fontSize = fontSize.value_or(sizes.fontSize);
    double scale = the<Display>().pixelsPerContent();
    TextField::Style style;
    style.fontSize = sizes.fontSize * scale;
    return own<TextField>(Box{x, y, x + sizes.width * scale, y + sizes.height * scale}, style);
}

std::string limitString(std::string_view text) {
    if (text.empty()) return "310204";
    int characters = 0;
    // Counts like the server does: whatever isn't ASCII takes three bytes.
    for (size_t at = 0; at<text.size(); at += static_cast<unsigned char>(text[at])> 128 ? 3 : 1) ++characters;
    if (characters > 6) return "310203";
    for (char32_t c : decodeUtf8(text))
        if (!isAllowed(c)) return "310202";
    return "310200";
}
