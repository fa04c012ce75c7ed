#pragma once

#include <deque>
#include <string>
#include <unordered_map>

#include "host/FontFace.h"
#include "toolkit/text/Font.h"

// One face at one size. Its glyphs lie in a texture of its own, rendered when they are first drawn; when the
// texture is full, the one rendered longest ago makes room.
//
// In its texts "|c" and eight hexadecimal digits (alpha, red, green, blue) colour the rest; "||" is a bar.
class TrueTypeFont : public Font {
public:
    struct Args {
        std::string uri;
        int pixelWidth = 0, pixelHeight = 0; // one is enough
        int textureWidth = 1024, textureHeight = 1024;
        int paddingx = 0, paddingy = 0;
    };
    explicit TrueTypeFont(const Args& args);

    const LineMetrics& getLineHeight();
    std::unique_ptr<TextLayout> generateRenderer(std::string_view text, const TextOptions& options) override;

    struct Glyph {
        char32_t code = 0;
        GlyphMetrics metrics;
        bool resident = false;
        Box texels; // while resident
    };
    Glyph& getCharInfo(char32_t code);
    void renderChar(Canvas& canvas, Glyph& glyph, double x, double y); // the pen, on the baseline

private:
    void makeGrid();
    void makeResident(Canvas& canvas, Glyph& glyph);
    FontFace& face();

    Args args_;
    std::unique_ptr<FontFace> face_;
    std::optional<LineMetrics> line_;
    TexturePtr atlas_;
    Listener lost_;
    int slotWidth_ = 0, slotHeight_ = 0, columns_ = 0, rows_ = 0, used_ = 0;
    std::unordered_map<char32_t, Glyph> glyphs_;
    std::deque<Glyph*> resident_; // the oldest first
};
