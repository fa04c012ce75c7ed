#include "toolkit/text/Text.h"

#include <cmath>

Text::Text(std::shared_ptr<Font> font, std::string text, int alignment)
    : font_(std::move(font)), text_(std::move(text)) {
    options_.alignment = alignment;
    layOut();
}

void Text::layOut() {
    layout_ = font_->generateRenderer(text_, options_);
}

void Text::setText(std::string text) {
    text_ = std::move(text);
    layOut();
}

void Text::setFont(std::shared_ptr<Font> font) {
    font_ = std::move(font);
    layOut();
}

void Text::setLineHeight(std::optional<double> height) {
    options_.lineHeight = height;
    layOut();
}

void Text::draw(Canvas& canvas) {
    // On whole pixels: between them, glyphs blur.
    Box to = box();
    double shift = layout_->firstMove * (2 * ax_ + 1);
    canvas.pushMatrix();
    canvas.translate(std::round(to.l - shift), std::round(to.t));
    layout_->draw(canvas, textColor);
    canvas.popMatrix();
}
