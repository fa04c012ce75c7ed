/*
 * Loads a bitmap font and lays out text with it. The constructor reads the description as plain
 * lines or as XML; both ways end in add(), which fills the line height, the pages and the glyphs.
 * generateRenderer() then moves a pen through the text and returns a Layout of finished boxes,
 * which hold their textures and are drawn without looking at the font again.
 */
#include "toolkit/text/BitmapFont.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

#include "host/App.h"
#include "host/Files.h"
#include "host/Record.h"
#include "host/Xml.h"
#include "toolkit/core/text.h"
#include "toolkit/core/uri.h"

namespace {

class Layout : public TextLayout {
public:
    struct Step {
        TexturePtr page;
        Box target, texels;
    };
    void draw(Canvas& canvas, const Color& color) override {
        // Pushing and popping gives the canvas its former colour back for whatever is drawn next.
        canvas.pushColor();
        canvas.setColor(color);
        for (Step& step : steps) canvas.drawRect(*step.page, step.target, step.texels);
        canvas.popColor();
    }
    std::vector<Step> steps;
};

double number(const std::map<std::string, std::string>& values, const char* key) {
    auto entry = values.find(key);
    // A value that the description leaves out counts as 0.
    return entry == values.end() ? 0 : Record(entry->second).number();
}

} // namespace

BitmapFont::BitmapFont(std::string_view uri) : uri_(uri::absolute(uri)) {
    if (uri::extension(uri_) != ".fnt") throw std::logic_error("no bitmap font: " + uri_);
    // This has to come before the reading, because add() divides by it.
    scale_ = the<Files>().scale(uri_);
    auto font = the<Files>().readAs(uri_, [this](const std::string& text) -> Result<bool> {
        // Clearing first keeps a run of this callback from adding to what an earlier one left
        // behind.
        pages_.clear();
        glyphs_.clear();
        if (std::string error = readText(text); !error.empty()) return Result<bool>::failure(error);
        return glyphs_.empty() ? Result<bool>::failure("no letters") : true;
    });
    if (!font) throw std::runtime_error("bitmap font " + uri_ + ": " + font.error());
}

std::string BitmapFont::readText(const std::string& text) {
    for (std::string& line : split(text, "\n")) {
        // A line that starts with a bracket sends the whole text to the XML parser, not just the
        // rest from that line on.
        if (line.starts_with('<')) return readXml(text);
        while (!line.empty() && std::isspace(static_cast<unsigned char>(line.back()))) line.pop_back();
        size_t at = line.find(' ');
        std::string command = line.substr(0, at);
        Values values;
        while (at != line.npos) {
            size_t equals = line.find('=', at);
            if (equals == line.npos) break;
            std::string key =
                line.substr(line.find_first_not_of(' ', at), equals - line.find_first_not_of(' ', at));
            // Keys are looked up in lower case, so "lineHeight" has to become "lineheight".
            std::transform(key.begin(), key.end(), key.begin(),
                           [](unsigned char c) { return std::tolower(c); });
            // Quotes allow spaces in a value: in 'info face="My Font" size=32' the first value
            // runs to the closing quote and gives "My Font", while 32 would end at a space or the
            // end of the line. After a quoted value the search goes on behind its closing quote.
            bool quoted = line.compare(equals + 1, 1, "\"") == 0;
            size_t start = equals + 1 + quoted, end = line.find(quoted ? '"' : ' ', start);
            values[key] = line.substr(start, end == line.npos ? end : end - start);
            at = end == line.npos || !quoted ? end : end + 1;
        }
        add(command, values);
    }
    return {};
}

std::string BitmapFont::readXml(const std::string& text) {
    XmlHandler handler;
    handler.start = [this](const std::string& name, const Values& values) { add(name, values); };
    return parseXml(text, handler);
}

void BitmapFont::add(const std::string& command, const Values& values) {
    auto value = [&](const char* key) { return number(values, key); };
    if (command == "common") lineHeight_ = value("lineheight") / scale_;
    if (command == "page" && values.contains("file")) {
        const std::string picture = uri::normjoin({uri::dirname(uri_), values.at("file")});
        // The picture's name counts from the font's folder. Its scale is kept with the page, as
        // the picture may be a finer variant than the font file.
        pages_[static_cast<int>(value("id"))] = {the<Textures>().get(picture), the<Files>().scale(picture)};
    }
    if (command != "char") return;
    double x = value("x"), y = value("y"), w = value("width"), h = value("height");
    double left = value("xoffset"), top = value("yoffset"), advance = value("xadvance");
    Glyph glyph;
    // The area in the picture stays in pixels until the layout, where the scale of its page is
    // applied. The target goes by the font's scale: at 2, an xoffset of 2 and a width of 20 make
    // it run from 1 to 11.
    glyph.pixels = {x, y, x + w, y + h};
    glyph.target = {left / scale_, top / scale_, (left + w) / scale_, (top + h) / scale_};
    glyph.advance = advance / scale_;
    glyph.firstMove = (w - (advance + left)) / 2;
    glyph.page = static_cast<int>(value("page"));
    glyphs_[static_cast<char32_t>(value("id"))] = glyph;
}

std::unique_ptr<TextLayout> BitmapFont::generateRenderer(std::string_view text, const TextOptions& options) {
    auto layout = std::make_unique<Layout>();
    double lineHeight = options.lineHeight.value_or(lineHeight_), x = 0, y = 0;
    for (char32_t code : utf8_2_unicode(text)) {
        auto glyph = glyphs_.find(code);
        if (glyph == glyphs_.end()) {
            // A newline breaks the line only when the font has no glyph for it. Other unknown
            // letters are reported and take up no room.
            if (code == '\n')
                x = 0, y += lineHeight;
            else
                warning("Font don't have charactor: " + std::to_string(static_cast<unsigned>(code)));
            continue;
        }
        const Box& to = glyph->second.target;
        // A letter whose page is missing isn't drawn, but it still moves the pen, so the rest of
        // the line keeps its place.
        if (auto page = pages_.find(glyph->second.page); page != pages_.end()) {
            const Box& from = glyph->second.pixels;
            const double k = 1 / page->second.scale;
            layout->steps.push_back({page->second.texture,
                                     {x + to.l, y + to.t, x + to.r, y + to.b},
                                     {from.l * k, from.t * k, from.r * k, from.b * k}});
        }
        x += glyph->second.advance;
        // The pen returns to 0 at a line break, so the widest line is remembered. With advances of
        // 10, 12 and 8 and a line height of 20, "ab" above "c" measures 22 by 40.
        layout->size.w = std::max(layout->size.w, x);
        layout->firstMove = glyph->second.firstMove;
    }
    // The last line counts with its full height, so even an empty text is one line high.
    layout->size.h = y + lineHeight;
    return layout;
}
