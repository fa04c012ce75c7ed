#include "toolkit/text/TrueTypeFont.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <vector>

#include "host/App.h"
#include "toolkit/core/text.h"

namespace {

// No line begins with one of these: it hangs over the end of the line before.
bool endsLine(char32_t code) {
    return std::u32string_view(U"，。、！？；：）」》”").find(code) != std::u32string_view::npos;
}

class Layout : public TextLayout {
public:
    struct Step {
        TrueTypeFont::Glyph* glyph;
        double x, y;
        size_t line, color; // color: 0 for the text's own, else its number in `colors`
    };

    explicit Layout(TrueTypeFont& font) : font_(font) {}

    void draw(Canvas& canvas, const Color& color) override {
        canvas.pushColor();
        canvas.setColor(color);
        size_t current = 0;
        for (Step& step : steps) {
            if (step.color != current) canvas.setColor(colors[(current = step.color) - 1]);
            font_.renderChar(canvas, *step.glyph, step.x, step.y);
        }
        canvas.popColor();
    }

    std::vector<Step> steps;
    std::vector<Color> colors;

private:
    TrueTypeFont& font_;
};

// Walks a text from left to right; lines are moved to their places when all widths are known.
class Writer {
public:
    Writer(TrueTypeFont& font, Layout& layout, const TextOptions& options)
        : font_(font), layout_(layout), options_(options) {}

    void write(const std::vector<char32_t>& text) {
        for (size_t i = 0; i < text.size(); ++i) {
            if (text[i] == '|') {
                if (i + 1 == text.size()) break;
                char32_t kind = text[++i];
                if (kind == '|') glyph('|');
                if (kind != 'c') continue;
                if (!mark(text, i + 1)) break;
                i += 8;
            } else if (text[i] == '\n') {
                widths_.push_back(0);
            } else if (text[i] == '\t') {
                glyph(' ');
            } else if (text[i] >= ' ') { // other control characters have no picture
                glyph(text[i]);
            }
        }
        finish();
    }

private:
    // What is no colour ends the text there: names and chat lines of other players come this way.
    bool mark(const std::vector<char32_t>& text, size_t at) {
        if (text.size() - at < 8) return false;
        std::string digits;
        for (size_t i = at; i < at + 8; ++i) {
            if (text[i] >= 256) return false;
            digits += static_cast<char>(text[i]);
        }
        try {
            layout_.colors.push_back(parseColor(digits));
            return true;
        } catch (const std::exception&) {
            return false;
        }
    }

    void glyph(char32_t code) {
        TrueTypeFont::Glyph& glyph = font_.getCharInfo(code);
        const double width = widths_.back(), most = options_.maxWidth.value_or(HUGE_VAL);
        const bool mayHang = endsLine(code) && width <= most; // nothing hangs there yet
        if (width + glyph.metrics.advance > most && !mayHang) widths_.push_back(0);
        layout_.steps.push_back({&glyph, widths_.back(), 0, widths_.size() - 1, layout_.colors.size()});
        widths_.back() += glyph.metrics.advance;
    }

    void finish() {
        const LineMetrics& line = font_.getLineHeight();
        double height = options_.lineHeight.value_or(line.lineHeight);
        double widest = *std::ranges::max_element(widths_);
        double share = options_.alignment == 0 ? 0 : options_.alignment == 1 ? 0.5 : 1;
        for (Layout::Step& step : layout_.steps) {
            step.x += std::round((widest - widths_[step.line]) * share); // glyphs blur between pixels
            step.y = line.ascender + static_cast<double>(step.line) * height;
        }
        layout_.size = {widest,
                        line.ascender + static_cast<double>(widths_.size() - 1) * height - line.descender};
    }

    TrueTypeFont& font_;
    Layout& layout_;
    const TextOptions& options_;
    std::vector<double> widths_ = {0}; // of the lines so far
};

} // namespace

TrueTypeFont::TrueTypeFont(const Args& args) : args_(args) {
    if (args.uri.empty()) throw std::logic_error("Argument uri is empty");
    if (!args.pixelWidth && !args.pixelHeight) throw std::logic_error("Pixel size not given.");
    if (!args_.pixelWidth) args_.pixelWidth = args.pixelHeight;
    if (!args_.pixelHeight) args_.pixelHeight = args.pixelWidth;
}

FontFace& TrueTypeFont::face() {
    if (!face_) face_ = std::make_unique<FontFace>(args_.uri);
    face_->setPixelSize(args_.pixelWidth, args_.pixelHeight);
    return *face_;
}

const LineMetrics& TrueTypeFont::getLineHeight() {
    if (!line_) line_ = face().lineMetrics();
    return *line_;
}

TrueTypeFont::Glyph& TrueTypeFont::getCharInfo(char32_t code) {
    auto [entry, added] = glyphs_.try_emplace(code);
    if (added) entry->second = {code, face().metrics(code), false, {}};
    return entry->second;
}

std::unique_ptr<TextLayout> TrueTypeFont::generateRenderer(std::string_view text,
                                                           const TextOptions& options) {
    auto layout = std::make_unique<Layout>(*this);
    Writer(*this, *layout, options).write(utf8_2_unicode(text));
    return layout;
}

void TrueTypeFont::makeGrid() {
    Box box = face().boundingBox();
    double em = face().emSize();
    slotWidth_ = static_cast<int>(std::ceil(box.width() * args_.pixelWidth / em + args_.paddingx));
    slotHeight_ = static_cast<int>(std::ceil(box.height() * args_.pixelHeight / em + args_.paddingy));
    columns_ = slotWidth_ > 0 ? args_.textureWidth / slotWidth_ : 0;
    rows_ = slotHeight_ > 0 ? args_.textureHeight / slotHeight_ : 0;
    if (columns_ == 0 || rows_ == 0)
        throw std::logic_error("Too small texture. need at last " + std::to_string(slotWidth_) + "*" +
                               std::to_string(slotHeight_));
    atlas_ = the<Textures>().empty(args_.textureWidth, args_.textureHeight);
    lost_ = atlas_->evLost.add([this] {
        for (Glyph* glyph : resident_) glyph->resident = false;
        resident_.clear();
        used_ = 0;
    });
}

void TrueTypeFont::makeResident(Canvas& canvas, Glyph& glyph) {
    if (!atlas_) makeGrid();
    int x = 0, y = 0;
    if (used_ < columns_ * rows_) {
        x = used_ % columns_ * slotWidth_;
        y = used_ / columns_ * slotHeight_;
        ++used_;
    } else {
        canvas.flush(); // what is queued still shows the old glyph
        Glyph& oldest = *resident_.front();
        resident_.pop_front();
        oldest.resident = false;
        x = static_cast<int>(oldest.texels.l);
        y = static_cast<int>(oldest.texels.t);
    }
    atlas_->clear(x, y, slotWidth_, slotHeight_);
    Size size = face().render(glyph.code, *atlas_, x, y);
    glyph.texels = {double(x), double(y), x + size.w, y + size.h};
    glyph.resident = true;
    resident_.push_back(&glyph);
}

void TrueTypeFont::renderChar(Canvas& canvas, Glyph& glyph, double x, double y) {
    if (!glyph.resident) makeResident(canvas, glyph);
    if (glyph.texels.width() <= 0) return;
    double l = x + glyph.metrics.left, t = y - glyph.metrics.top;
    canvas.drawRect(*atlas_, {l, t, l + glyph.texels.width(), t + glyph.texels.height()}, glyph.texels);
}
