#pragma once

#include <string_view>

#include "host/Record.h"
#include "toolkit/gameui/Description.h"

namespace gameui {

// Reads a layout document: a record file, or JSON when it is named so. Throws with the file and the node.
Document convertFile(std::string_view uri);
// The same, of what a file holds; `uri` is for the errors.
Document procData(const Record& document, std::string_view uri);

} // namespace gameui
