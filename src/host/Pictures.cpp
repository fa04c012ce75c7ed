/*
 * Places pictures by their anchor and draws them on a Canvas. Images, sheet areas and sprite
 * frames share one helper that reorders texture coordinates, so flips and packed rotation are
 * settled together. A sprite keeps no frame counter: it works the frame out from its agent's clock
 * and the time its action began. Plain text is laid out into a bitmap when it changes, and the
 * next draw makes the texture from that.
 */
#include "host/Pictures.h"

#include <algorithm>
#include <cmath>

#include "host/App.h"
#include "host/Utf8.h"

namespace {

// Draws a texture area turned, then flipped as seen on the screen.
void drawTurned(Canvas& canvas, Texture& texture, const Box& box, const Box& texels, int orientation,
                bool flipx, bool flipy) {
    // With x and y exchanged, the texture's v runs along the screen's x, so a screen flip in x
    // must toggle flipV. The XOR lets a flip cancel a packed one: flipU | transpose flipped in y
    // leaves transpose alone.
    bool turned = orientation & transpose;
    if (flipx) orientation ^= turned ? flipV : flipU;
    if (flipy) orientation ^= turned ? flipU : flipV;
    Box t = texels;
    if (orientation & flipU) std::swap(t.l, t.r);
    if (orientation & flipV) std::swap(t.t, t.b);
    if (!turned) return canvas.drawRect(texture, box, t);
    // Going right on the screen goes down the texture here, so the top right corner takes the
    // texels' bottom left one.
    canvas.drawQuad(texture, {box.l, box.t, t.l, t.t}, {box.r, box.t, t.l, t.b}, {box.r, box.b, t.r, t.b},
                    {box.l, box.b, t.r, t.t});
}

Size sizeOf(const Box& texels, int orientation) {
    if (orientation & transpose) return {texels.height(), texels.width()};
    return {texels.width(), texels.height()};
}

FontFace& systemFont(int size) {
    // One face serves all sizes, so each call sets the size again; a caller must finish with the
    // reference before another size is asked for.
    App& app = App::current();
    FontFace* face = app.find<FontFace>();
    if (!face) face = &app.add<FontFace>(PlainText::font);
    face->setPixelSize(size, size);
    return *face;
}

// Lines end behind spaces and between Chinese characters, but none begins with a closing mark.
bool mayBreak(char32_t last, char32_t next) {
    constexpr char32_t firstChinese = 0x2e80;
    constexpr std::u32string_view closing = U"，。！？、；：）》”…";
    return closing.find(next) == closing.npos &&
           (last == ' ' || last >= firstChinese || next >= firstChinese);
}

struct PlacedGlyph {
    char32_t code;
    double x, baseline;
};

} // namespace

Box Picture::box() const {
    Size size = getSize();
    // An anchor of (0.5, 0.5) on a picture of 100 by 40 gives l = -100 and t = -40, which puts the
    // bottom right corner on the origin.
    double l = -(ax_ + 0.5) * size.w, t = -(ay_ + 0.5) * size.h;
    return {l, t, l + size.w, t + size.h};
}

Image::Image(std::string_view uri) : Image(the<Textures>().get(uri)) {}
Image::Image(TexturePtr texture) : texture_(std::move(texture)) {}
void Image::setSize(double w, double h) {
    size_ = {w, h};
}
void Image::setFlip(bool x, bool y) {
    flipx_ = x, flipy_ = y;
}

Size Image::getSize() const {
    return size_ ? *size_ : Size{texture_->width(), texture_->height()};
}

void Image::draw(Canvas& canvas) {
    Box whole{0, 0, texture_->width(), texture_->height()};
    drawTurned(canvas, *texture_, box(), whole, upright, flipx_, flipy_);
}

ImageRect::ImageRect(TexturePtr texture, const Box& texels, int orientation)
    : texture_(std::move(texture)), texels_(texels), orientation_(orientation) {}
void ImageRect::setArea(const Box& texels, int orientation) {
    texels_ = texels, orientation_ = orientation;
}
void ImageRect::setFlip(bool x, bool y) {
    flipx_ = x, flipy_ = y;
}
Size ImageRect::getSize() const {
    return sizeOf(texels_, orientation_);
}
void ImageRect::draw(Canvas& canvas) {
    drawTurned(canvas, *texture_, box(), texels_, orientation_, flipx_, flipy_);
}

const SpriteSet::Action* SpriteSet::find(std::string_view name) const {
    if (standsIn) return &actions.front();
    auto found =
        std::find_if(actions.begin(), actions.end(), [&](auto& action) { return action.name == name; });
    // An action without frames counts as missing, because frame() would index into its empty list.
    return found == actions.end() || found->frames.empty() ? nullptr : &*found;
}

Sprite::Sprite(SpriteSetPtr set, std::string_view action, RtAgent& agent)
    : set_(std::move(set)), agent_(agent, "sprite") {
    changeAction(action);
}

void Sprite::start(const SpriteSet::Action* action) {
    // A pending end of the previous action would otherwise cut the new one short.
    end_.cancel();
    now_ = action;
    started_ = agent_.time();
}

bool Sprite::changeAction(std::string_view name) {
    const SpriteSet::Action* action = set_->find(name);
    if (action) start(loop_ = action);
    return action;
}

bool Sprite::playAction(std::string_view name, std::function<void()> finished) {
    const SpriteSet::Action* action = set_->find(name);
    if (!action) return false;
    start(action);
    double length = action->frameTime * double(action->frames.size());
    if (!std::isfinite(length)) return true; // stands still for ever
    end_ = agent_.wait(length, [this, finished = std::move(finished)] {
        if (removed()) return;
        // The loop resumes before `finished` runs, so an action that the callback starts is not
        // replaced by it.
        if (loop_) start(loop_);
        if (finished) finished();
    });
    return true;
}

void Sprite::setFlip(bool x, bool y) {
    flipx_ = x, flipy_ = y;
}

const SpriteSet::Frame* Sprite::frame() const {
    if (!now_) return nullptr;
    constexpr double rounding = 1e-6; // many small steps fall just short of their sum
    // With four frames of 0.1, at 0.5 the step is 5: the loop wraps to frame 1, a single play
    // holds its last frame, 3. A frame time of zero stays on frame 0.
    double steps = now_->frameTime > 0 ? (agent_.time() - started_) / now_->frameTime + rounding : 0;
    double count = double(now_->frames.size());
    return &now_->frames[size_t(now_ == loop_ ? std::fmod(steps, count) : std::min(steps, count - 1))];
}

Size Sprite::getSize() const {
    const SpriteSet::Frame* shown = frame();
    return shown ? shown->size : Size{};
}

void Sprite::draw(Canvas& canvas) {
    const SpriteSet::Frame* shown = frame();
    if (!shown) return;
    Size size = sizeOf(shown->texels, shown->orientation);
    // The offset is measured between centres, so a flip only changes its sign. A 40 wide frame
    // with offset 10, anchored at the centre, covers -10 to 30, and -30 to 10 when flipped.
    double x = (flipx_ ? -shown->offset.x : shown->offset.x) - ax_ * shown->size.w;
    double y = (flipy_ ? -shown->offset.y : shown->offset.y) - ay_ * shown->size.h;
    Box box{x - size.w / 2, y - size.h / 2, x + size.w / 2, y + size.h / 2};
    drawTurned(canvas, *shown->texture, box, shown->texels, shown->orientation, flipx_, flipy_);
}

void Painting::paint(Bitmap bitmap) {
    bitmap_ = std::move(bitmap);
    texture_.reset();
}

void Painting::draw(Canvas& canvas) {
    if (bitmap_.pixels.empty()) return;
    // The bitmap is kept after the upload so that a texture that is gone can be made again.
    if (!texture_ || !texture_->loaded()) {
        texture_ = the<Textures>().empty(bitmap_.width, bitmap_.height);
        texture_->write(0, 0, bitmap_);
    }
    canvas.drawRect(*texture_, box(), {0, 0, double(bitmap_.width), double(bitmap_.height)});
}

PlainText::PlainText(std::string text, int size, Color color, double wrap)
    : size_(size), textColor_(color), wrap_(wrap) {
    setText(std::move(text));
}

double PlainText::width(std::string_view text, int size) {
    FontFace& face = systemFont(size);
    double width = 0;
    for (char32_t code : decodeUtf8(text)) width += face.metrics(code).advance;
    return width;
}

void PlainText::setText(std::string text) {
    if (text == text_) return;
    text_ = std::move(text);
    FontFace& face = systemFont(size_);
    LineMetrics line = face.lineMetrics();
    std::vector<PlacedGlyph> glyphs;
    size_t lineStart = 0, wordStart = 0;
    double x = 0, baseline = line.ascender, width = 0;
    // What stands from that glyph on moves to a new line.
    auto breakBefore = [&](size_t first) {
        // The first moved glyph's x is the width of the line left behind: with a word from 80 and
        // x at 110, the line measures 80 and writing goes on at 30.
        double lineWidth = first < glyphs.size() ? glyphs[first].x : x;
        width = std::max(width, lineWidth);
        x -= lineWidth;
        baseline += std::round(std::max(line.lineHeight, size_ * 1.4));
        lineStart = wordStart = first;
        for (; first < glyphs.size(); ++first)
            glyphs[first].x -= lineWidth, glyphs[first].baseline = baseline;
    };
    char32_t last = 0;
    for (char32_t code : decodeUtf8(text_)) {
        if (mayBreak(std::exchange(last, code), code)) wordStart = glyphs.size();
        if (code == '\n') {
            breakBefore(glyphs.size());
            continue;
        }
        double advance = face.metrics(code).advance;
        // x > 0 keeps a glyph wider than the wrap on its own line instead of leaving an empty one.
        // A word that fills the line from its start is split before this glyph.
        if (wrap_ > 0 && x > 0 && x + advance > wrap_)
            breakBefore(wordStart > lineStart ? wordStart : glyphs.size());
        glyphs.push_back({code, x, baseline});
        x += advance;
    }
    width = std::max(width, x);
    Bitmap picture{int(std::ceil(width)), int(std::ceil(baseline - line.descender)), {}};
    picture.pixels.resize(size_t(picture.width) * picture.height * 4);
    for (const PlacedGlyph& glyph : glyphs) {
        GlyphMetrics metrics = face.metrics(glyph.code);
        picture.add(face.bitmap(glyph.code), int(std::lround(glyph.x + metrics.left)),
                    int(std::lround(glyph.baseline - metrics.top)));
    }
    paint(std::move(picture));
}

void PlainText::draw(Canvas& canvas) {
    // The colour is applied while drawing, so setTextColor needs no new bitmap.
    canvas.pushColor();
    canvas.setColor(textColor_);
    Painting::draw(canvas);
    canvas.popColor();
}
