#include "launcher/createTextView.h"

#include "host/App.h"
#include "host/Display.h"

namespace {

struct FieldSizes {
    double width = 210, height = 42, fontSize = 24;
};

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
