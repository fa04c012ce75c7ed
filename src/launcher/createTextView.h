#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "host/NativeUi.h"

// A single-line text field over the view, with white text. (x, y) is a point of the screen, normally that of
// a layout's node; the sizes are in units of the layout. A size that is given stays the default for later
// fields.
Own<TextField> displayTextView(double x, double y, std::optional<double> width = {},
                               std::optional<double> height = {}, std::optional<double> fontSize = {});

// Checks a nickname, with the codes of the server's own check: "310200" valid, "310202" a character that
// isn't allowed, "310203" too long, "310204" empty.
std::string limitString(std::string_view text);
