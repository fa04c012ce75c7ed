#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "host/Geometry.h"
#include "host/Texture.h"

struct GlyphMetrics {
    double left = 0; // from the pen to the bitmap's left edge
    double top = 0;  // from the baseline up to the bitmap's top edge
    double advance = 0;
};

struct LineMetrics {
    double lineHeight = 0;
    double ascender = 0;  // positive, above the baseline
    double descender = 0; // negative, below it
};

// One face of a font file. Renders single glyphs; layout is the toolkit's.
class FontFace {
public:
    // A broken file gives a face whose glyphs are empty, named once in the output.
    explicit FontFace(std::string_view uri);
    ~FontFace();

    void setPixelSize(int width, int height); // remembered: setting the same size again costs nothing
    LineMetrics lineMetrics();
    GlyphMetrics metrics(char32_t code); // without rendering
    double emSize() const;               // font units
    Box boundingBox() const;             // font units: l = min x, t = min y, r = max x, b = max y
    // White glyphs with the coverage as alpha.
    Bitmap bitmap(char32_t code);
    // The same into a texture; answers the bitmap's size.
    Size render(char32_t code, Texture& target, int x, int y);

private:
    struct State;
    std::unique_ptr<State> state_;
};
