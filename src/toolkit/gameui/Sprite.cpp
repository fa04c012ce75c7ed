#include "toolkit/gameui/Sprite.h"

#include "host/Pictures.h"
#include "toolkit/gameui/Symbols.h"

namespace gameui {

Sprite::Sprite(UIBase& father, DescriptionPtr data, const Symbols& symbols) : UIBase(father, data, symbols) {
    if (data_->width || data_->pssData.empty()) return;
    Box texels = areaOf(data_->pssData.front().second.file).texels;
    width_ = texels.width(), height_ = texels.height();
}

bool Sprite::changeAction(std::string_view action) {
    auto sprite = getPss<::Sprite>("default");
    return sprite && sprite->changeAction(action);
}

} // namespace gameui
