#pragma once

#include "host/Record.h"
#include "toolkit/gameui/UIBase.h"
#include "toolkit/text/Text.h"

namespace gameui {

// A text of a layout. Set the wrap width and the alignment before the text: they count from the next one on.
class Label : public UIBase {
public:
    using UIBase::UIBase;
    void toNode(const Selectors& selectors, RtAgent& agent) override;

    void setText(const Record& text) { text_->setText(text.text()); } // 12 gives "12", nothing an empty text
    const std::string& getText() const { return text_->getText(); }
    void setFont(std::shared_ptr<Font> font) { text_->setFont(std::move(font)); }
    void setAlignment(int type) { text_->setAlignment(type); } // 0 left, 1 centre, 2 right
    void setMaxWidth(Maybe width) { text_->setMaxWidth(width); }
    void wrap() { setMaxWidth(getLocalRect().width()); } // at the width that the layout gives it
    void setTextColor(const Color& color) { text_->textColor = color; }

    Size getSize() const override;               // of the text
    void setAnchor(Maybe ax, Maybe ay) override; // moves the text within the widget

private:
    std::shared_ptr<Text> text_;
};

} // namespace gameui
