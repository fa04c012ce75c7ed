#pragma once

#include <optional>

#include "host/NativeUi.h"

// A single-line text field over the view, with white text. (x, y) is a point of the screen, normally that of
// a layout's node; the sizes are in units of the layout. A size that is given stays the default for later
// fields.
Own<TextField> displayTextView(double x, double y, std::optional<double> width = {},
                               std::optional<double> height = {}, std::optional<double> fontSize = {});
