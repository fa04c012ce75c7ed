#pragma once

#include <memory>
#include <string>

#include "host/Pictures.h"
#include "toolkit/text/Font.h"

// A text on a display node. The wrap width and the alignment count from the next layout on, that is, from the
// next `setText`, `setFont` or `setLineHeight`.
class Text : public Picture {
public:
    Text(std::shared_ptr<Font> font, std::string text = {}, int alignment = 0);

    void setText(std::string text);
    const std::string& getText() const { return text_; }
    void setFont(std::shared_ptr<Font> font);
    void setLineHeight(std::optional<double> height);
    void setMaxWidth(std::optional<double> width) { options_.maxWidth = width; }
    std::optional<double> getMaxWidth() const { return options_.maxWidth; }
    void setAlignment(int type) { options_.alignment = type; }

    Size getSize() const override { return layout_->size; }
    void draw(Canvas& canvas) override;

    // The text's own colour. A colour mark in the text replaces it; the node's mask works on both.
    Color textColor;

private:
    void layOut();
    std::shared_ptr<Font> font_;
    std::string text_;
    TextOptions options_;
    std::unique_ptr<TextLayout> layout_;
};
