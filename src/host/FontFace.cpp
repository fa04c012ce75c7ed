/*
 * Reads fonts through FreeType and gives the measures and pixels of their characters. Faces of the
 * same URI share one copy of the file's bytes, but each has its own library and face, and so its
 * own pixel size. That size must be set before line metrics, glyph metrics or bitmaps are asked
 * for. If the font can't be opened the face stays null, and every query answers with an empty or
 * default value.
 */
#include "host/FontFace.h"

#include <fmt/format.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <map>
#include <utility>

#include "host/App.h"
#include "host/Files.h"
#include "host/print.h"

namespace {

// Opens the font only to test it. As the parser given to readAs(), its failure makes a damaged
// replacement give way to the shipped font.
Result<std::string> checked(const std::string& bytes) {
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    FT_Init_FreeType(&library);
    const bool isFont = !FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(bytes.data()),
                                            static_cast<FT_Long>(bytes.size()), 0, &face);
    FT_Done_Face(face);
    FT_Done_FreeType(library);
    return isFont ? bytes : Result<std::string>::failure("not a font that can be read");
}

// A font takes megabytes, and each size of its texts has a face: they share the file.
struct FontFiles {
    using Bytes = std::shared_ptr<const std::string>;
    // Weak, so the bytes go with the last face that uses them; a later get() reads the file again.
    std::map<std::string, std::weak_ptr<const std::string>> files;

    Result<Bytes> get(std::string_view uri) {
        auto& known = files[std::string(uri)];
        if (auto bytes = known.lock()) return bytes;
        auto read = the<Files>().readAs(uri, checked);
        if (!read) return Result<Bytes>::failure(read.error());
        auto bytes = std::make_shared<const std::string>(std::move(*read));
        known = bytes;
        return bytes;
    }
};

} // namespace

struct FontFace::State {
    FontFiles::Bytes bytes; // FreeType reads from it as long as the face lives
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    int width = 0, height = 0;

    // The members are destroyed after this body, so the bytes outlive the face that reads from
    // them.
    ~State() {
        FT_Done_Face(face);
        FT_Done_FreeType(library);
    }
    // Each load replaces the glyph in the face's single slot, so a result must be used before the
    // next one. False without a face or when the character can't be loaded.
    bool load(char32_t code, FT_Int32 flags) {
        // Hinted lightly: lines of text stand on whole pixels, and the letters keep their shape.
        return face && !FT_Load_Char(face, code, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP | flags);
    }
};

FontFace::FontFace(std::string_view uri) : state_(std::make_unique<State>()) {
    auto file = theOrNew<FontFiles>().get(uri);
    // Empty bytes instead of a null pointer: the calls below stay valid, and FreeType refuses them
    // and leaves the face null.
    state_->bytes = file ? *file : std::make_shared<const std::string>();
    FT_Init_FreeType(&state_->library);
    FT_New_Memory_Face(state_->library, reinterpret_cast<const FT_Byte*>(state_->bytes->data()),
                       static_cast<FT_Long>(state_->bytes->size()), 0, &state_->face);
    if (!file) print(stderr, "font {}: {}\n", uri, file.error());
}

FontFace::~FontFace() = default;

void FontFace::setPixelSize(int width, int height) {
    if (!state_->face || (width == state_->width && height == state_->height)) return;
    state_->width = width, state_->height = height;
    FT_Set_Pixel_Sizes(state_->face, static_cast<FT_UInt>(width), static_cast<FT_UInt>(height));
}

LineMetrics FontFace::lineMetrics() {
    if (!state_->face) return {};
    const FT_Size_Metrics& size = state_->face->size->metrics;
    // FreeType counts in 64ths of a pixel: 1216 is 19 pixels. The descender is negative when it
    // lies below the baseline.
    return {size.height / 64.0, size.ascender / 64.0, size.descender / 64.0};
}

GlyphMetrics FontFace::metrics(char32_t code) {
    if (!state_->load(code, FT_LOAD_DEFAULT)) return {};
    FT_GlyphSlot glyph = state_->face->glyph;
    FT_BBox box; // as the rendered bitmap will have it, in whole pixels
    FT_Outline_Get_CBox(&glyph->outline, &box);
    // The left edge is rounded down and the top up: 70 gives 1, -10 gives -1, and 650 gives 11.
    // The advance keeps its fraction.
    return {double(box.xMin >> 6), double((box.yMax + 63) >> 6), glyph->advance.x / 64.0};
}

double FontFace::emSize() const {
    // In font units, like the bounding box, and independent of the pixel size. The 1 keeps a
    // division by it valid.
    return state_->face ? state_->face->units_per_EM : 1;
}

Box FontFace::boundingBox() const {
    if (!state_->face) return {0, 0, 1, 1};
    const FT_BBox& box = state_->face->bbox;
    return {double(box.xMin), double(box.yMin), double(box.xMax), double(box.yMax)};
}

Bitmap FontFace::bitmap(char32_t code) {
    if (!state_->load(code, FT_LOAD_RENDER)) return {};
    const FT_Bitmap& glyph = state_->face->glyph->bitmap;
    Bitmap bitmap{int(glyph.width), int(glyph.rows), {}};
    bitmap.pixels.reserve(size_t(glyph.width) * glyph.rows * 4);
    // Rows lie `pitch` bytes apart, which can be more than the width. Each coverage byte is
    // written four times, so colour and alpha are equal: coverage 128 becomes 128, 128, 128, 128.
    for (unsigned row = 0; row < glyph.rows; ++row)
        for (unsigned column = 0; column < glyph.width; ++column)
            bitmap.pixels.append(4, static_cast<char>(glyph.buffer[int(row) * glyph.pitch + int(column)]));
    return bitmap;
}

// A character without pixels, such as a space, or one that can't be loaded gives an empty bitmap
// and the size 0 by 0.
Size FontFace::render(char32_t code, Texture& target, int x, int y) {
    Bitmap glyph = bitmap(code);
    target.write(x, y, glyph);
    return {double(glyph.width), double(glyph.height)};
}
