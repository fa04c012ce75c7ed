#pragma once

#include "toolkit/gameui/UIBase.h"

namespace gameui {

// A picture, or a frame of a sprite sheet. Without a size in the layout it takes that of its picture.
class Sprite : public UIBase {
public:
    Sprite(UIBase& father, DescriptionPtr data, const Symbols& symbols);
    bool changeAction(std::string_view action); // false: no such action, or not from a sheet
};

} // namespace gameui
