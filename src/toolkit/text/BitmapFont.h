#pragma once

#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "host/Texture.h"
#include "toolkit/text/Font.h"

// A font whose glyphs lie on pictures, described by a ".fnt" file in its text or its XML form. It neither
// wraps nor aligns, and knows no kerning.
class BitmapFont : public Font {
public:
    explicit BitmapFont(std::string_view uri);
    std::unique_ptr<TextLayout> generateRenderer(std::string_view text, const TextOptions& options) override;

    struct Glyph {
        Box pixels; // of its page
        Box target; // from the pen, which stands at the top of the line
        double advance = 0;
        double firstMove = 0;
        int page = 0;
    };

private:
    using Values = std::map<std::string, std::string>;
    // What is wrong with it, if anything.
    std::string readText(const std::string& text);
    std::string readXml(const std::string& text);
    void add(const std::string& command, const Values& values);

    std::string uri_;
    double scale_ = 1, lineHeight_ = 0;
    struct Page {
        TexturePtr texture;
        double scale = 1;
    };
    std::map<int, Page> pages_;
    std::unordered_map<char32_t, Glyph> glyphs_;
};
