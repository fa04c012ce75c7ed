#pragma once

#include <map>
#include <string>

#include "host/Record.h"
#include "toolkit/gameui/gameui.h"

namespace gameui {

// The toolkit's part behind the functions of this namespace.
struct Module {
    std::string baseUri;
    DefaultTTF font{"res://default.ttf", 24, 512, 512};
    bool autoCreateInnerCCS = true;
    std::map<std::string, Document, std::less<>> layouts;
};

} // namespace gameui
