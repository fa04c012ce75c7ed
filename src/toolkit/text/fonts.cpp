#include "toolkit/text/fonts.h"

#include "host/App.h"
#include "toolkit/core/uri.h"
#include "toolkit/text/BitmapFont.h"

std::shared_ptr<Font> bitmapFont(std::string_view name) {
    std::string uri = uri::absolute(name);
    auto& font = the<Fonts>().bitmap[uri];
    if (!font) font = std::make_shared<BitmapFont>(uri);
    return font;
}
