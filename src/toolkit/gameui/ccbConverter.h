#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "host/Record.h"
#include "toolkit/gameui/Description.h"

namespace gameui {

// What a document of the fourth version needs, in the order in which it names it.
struct CcbResources {
    std::vector<std::string> res, font, ttffont;
    std::vector<std::pair<std::string, int>> anim; // sheets, and how they are read: 0 frames, 1 actions
};

// Reads a layout of an older editor: a property list whose nodes carry that editor's class names. Its
// "fileVersion" tells which of two forms it has. Throws with the file and what is missing.
Document procCCB(const Record& document, std::string_view uri, CcbResources* resources = nullptr);
// A variant of the first form, whatever the document calls itself; a file, or what one holds with its
// "filepath".
Document convertCCBToOrvikUI(const Record& source);

} // namespace gameui
