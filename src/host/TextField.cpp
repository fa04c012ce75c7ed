/*
 * Edits and draws one line of text, held as code points so that the cursor counts these and not
 * bytes. A field enters itself into NativeUi's list when it is made and leaves it in remove().
 * type(), key() and touch() change the text or the cursor; draw() then fits the scroll offset to
 * the cursor, and the next touch() relies on that offset.
 */
#include "host/TextField.h"

#include <algorithm>
#include <cmath>

#include "host/App.h"
#include "host/Display.h"
#include "host/Loop.h"
#include "host/NativeUi.h"
#include "host/Pictures.h"
#include "host/Utf8.h"

static constexpr size_t longestText = 256;

TextField::TextField(const Box& place, const Style& style)
    : place_(place),
      cover_(the<NativeUi>().topCover()),
      view_(the<Display>().view()),
      scale_(the<Display>().pixelsPerContent()),
      style_(style),
      textPicture_(std::make_unique<PlainText>("", int(std::lround(style.fontSize)), style.text)) {
    textPicture_->setAnchor(-0.5, 0);
    the<NativeUi>().fields_.push_back(this);
}

TextField::~TextField() {
    remove();
}

void TextField::remove() {
    focused_ = false;
    // The app or its NativeUi may be gone before the field, so neither is required here. A second
    // call, such as the destructor's after an explicit remove(), finds nothing to erase.
    App* app = App::currentIf();
    if (NativeUi* ui = app ? app->find<NativeUi>() : nullptr) std::erase(ui->fields_, this);
}

void TextField::setHint(std::string hint, Color color) {
    hintPicture_ = std::make_unique<PlainText>(std::move(hint), int(std::lround(style_.fontSize)), color);
    hintPicture_->setAnchor(-0.5, 0);
}

void TextField::setPassword(bool on) {
    password_ = on;
}

void TextField::setText(std::string text) {
    text_.clear();
    cursor_ = 0;
    // Going through type() applies the same filter and length limit as typing does, and leaves the
    // cursor at the end.
    type(text);
}

std::string TextField::getText() const {
    return encodeUtf8(text_);
}

void TextField::focus() {
    the<NativeUi>().focus(this);
}

std::u32string TextField::shown() const {
    return password_ ? std::u32string(text_.size(), U'•') : text_;
}

// Scales by the pixels per content of now against those at creation, then centres the old view.
// From scale 2 to 3, k is 1.5: an old view 800 wide covers 1200, and in a new one of 1400 it
// starts at 100.
Matrix TextField::moved() const {
    const Display& display = the<Display>();
    const double k = display.pixelsPerContent() / scale_;
    return {k, 0, 0, k, (display.view().w - view_.w * k) / 2, (display.view().h - view_.h * k) / 2};
}

double TextField::widthBefore(size_t position) const {
    return PlainText::width(encodeUtf8(shown().substr(0, position)), int(std::lround(style_.fontSize)));
}

void TextField::type(const std::string& text) {
    std::u32string typed = decodeUtf8(text);
    // Line breaks and tabs go too, which keeps the text on one line.
    std::erase_if(typed, [](char32_t code) { return code < ' ' || code == 127; });
    // Cuts the new text to the room that is left. text_ must not be longer than longestText here,
    // or the unsigned subtraction would wrap.
    typed.resize(std::min(typed.size(), longestText - text_.size()));
    text_.insert(cursor_, typed);
    cursor_ += typed.size();
}

void TextField::key(const std::string& key) {
    if (key == "Backspace" && cursor_ > 0) text_.erase(--cursor_, 1);
    if (key == "Delete" && cursor_ < text_.size()) text_.erase(cursor_, 1);
    if (key == "Left" && cursor_ > 0) --cursor_;
    if (key == "Right" && cursor_ < text_.size()) ++cursor_;
    if (key == "Home") cursor_ = 0;
    if (key == "End") cursor_ = text_.size();
}

void TextField::touch(double x) {
    double wanted = x - place_.l + scrolled_;
    cursor_ = 0;
    // The cursor goes behind a character once the touch is past its middle: for one that reaches
    // from 10 to 20, 14 stays before it and 16 goes behind.
    while (cursor_ < text_.size() && (widthBefore(cursor_) + widthBefore(cursor_ + 1)) / 2 < wanted)
        ++cursor_;
}

void TextField::draw(Canvas& canvas) {
    constexpr double cursorWidth = 2;
    double cursor = widthBefore(cursor_);
    // Scrolls only as far as the cursor needs to be seen. In a field 100 wide with the cursor at
    // 150, the offset is kept between 52 and 150. The field must be at least cursorWidth wide, or
    // the bounds would cross.
    scrolled_ = std::clamp(scrolled_, cursor + cursorWidth - place_.width(), cursor);
    scrolled_ = std::max(scrolled_, 0.0);
    textPicture_->setText(encodeUtf8(shown()));

    Canvas::Saved saved(canvas);
    canvas.apply(moved());
    canvas.pushScissor(place_);
    if (style_.background.a > 0) {
        canvas.setColor(style_.background);
        canvas.fillRect(place_);
        canvas.setColor({});
    }
    double middle = std::round((place_.t + place_.b) / 2);
    PlainText* picture = text_.empty() ? hintPicture_.get() : textPicture_.get();
    if (picture) {
        picture->setPosition(std::round(place_.l - scrolled_), middle);
        picture->drawTree(canvas);
    }
    bool lit = focused_ && std::fmod(the<Loop>().now(), 1) < 0.5;
    if (!lit) return;
    canvas.setColor(style_.text);
    double x = std::round(place_.l + cursor - scrolled_), half = style_.fontSize * 0.6;
    canvas.fillRect({x, middle - half, x + cursorWidth, middle + half});
}
