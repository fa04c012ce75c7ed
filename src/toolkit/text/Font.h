#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "host/Canvas.h"
#include "host/Geometry.h"

// A text laid out by a font, ready to be drawn every frame. Its box starts at (0, 0).
class TextLayout {
public:
    virtual ~TextLayout() = default;
    virtual void draw(Canvas& canvas, const Color& color) = 0;
    Size size;
    double firstMove = 0; // bitmap fonts: how far an anchored text moves left
};

struct TextOptions {
    std::optional<double> lineHeight = {}; // absent: the font's
    std::optional<double> maxWidth = {};   // absent: no wrapping
    int alignment = 0;                     // 0 left, 1 centre, 2 right
};

// What texts are drawn with: a bitmap font or a TrueType one.
class Font {
public:
    virtual ~Font() = default;
    virtual std::unique_ptr<TextLayout> generateRenderer(std::string_view text,
                                                         const TextOptions& options) = 0;
};
