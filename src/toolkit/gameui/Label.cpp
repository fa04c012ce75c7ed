#include "toolkit/gameui/Label.h"

#include <stdexcept>

namespace gameui {

void Label::toNode(const Selectors& selectors, RtAgent& agent) {
    UIBase::toNode(selectors, agent);
    text_ = getPss<Text>("text");
    if (!text_) throw std::logic_error("label without a text: " + name());
}

Size Label::getSize() const {
    return text_ ? text_->getSize() : Size{};
}

void Label::setAnchor(Maybe ax, Maybe ay) {
    Point now = text_->getAnchor();
    text_->setAnchor(ax.value_or(now.x), ay.value_or(now.y));
}

} // namespace gameui
