/*
 * Measures a layout picture while the widget tree is being built, before any display node exists,
 * and later passes action changes on to the sprite made for it.
 */
#include "toolkit/gameui/Sprite.h"

#include <stdexcept>

#include "host/Pictures.h"
#include "toolkit/gameui/gameui.h"
#include "toolkit/sprites/Animation.h"

namespace gameui {

Sprite::Sprite(UIBase& father, DescriptionPtr data, const Symbols& symbols) : UIBase(father, data, symbols) {
    // The width alone decides: with a width in the layout, or without presentations, the widget
    // keeps the size UIBase read.
    if (data_->width || data_->pssData.empty()) return;
    const FileData& file = data_->pssData.front().second.file;
    try {
        Size size =
            file.type == FileData::Type::image
                ? getImageSize(toAbsUri(file.path))
                : Animation::newWithPlist(toAbsUri(file.plist), 10, Grouping::perFrame).getSize(file.path);
        width_ = size.w, height_ = size.h;
    } catch (const std::runtime_error&) {
        // A missing sheet is reported when the picture is made.
    }
}

bool Sprite::changeAction(std::string_view action) {
    auto sprite = getPss<::Sprite>("default");
    return sprite && sprite->changeAction(action);
}

} // namespace gameui
