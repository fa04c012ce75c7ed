#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "toolkit/text/Font.h"

// The toolkit's part that keeps every font of the run.
struct Fonts {
    std::map<std::string, std::shared_ptr<Font>, std::less<>> bitmap;
    std::map<std::pair<std::string, int>, std::shared_ptr<Font>> trueType;
};

std::shared_ptr<Font> bitmapFont(std::string_view uri);
