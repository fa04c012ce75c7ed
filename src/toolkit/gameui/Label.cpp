#include "toolkit/gameui/Label.h"

namespace gameui {

void Label::toNode(const Selectors& selectors, RtAgent& agent) {
    UIBase::toNode(selectors, agent);
    if (!getPss("text")) {
        PssData empty;
        empty.type = PssData::Type::text;
        replacePresentations("text", empty);
    }
    text_ = getPss<Text>("text");
    text_->setAnchor(anchorx_, anchory_);
}

Size Label::getSize() const {
    return text_ ? text_->getSize() : Size{};
}

void Label::setAnchor(Maybe ax, Maybe ay) {
    Point now = text_->getAnchor();
    text_->setAnchor(ax.value_or(now.x), ay.value_or(now.y));
}

} // namespace gameui
