#pragma once

#include <string>

#include "shell/GameLayout.h"

// A reusable part of a screen: a title bar, a player card, a list item. It lives under a father widget of its
// owner, which removes it.
class GameWidget : public GameLayout {
public:
    // The size of the layout's "item_space", by which owners lay out rows and grids.
    Size getSize() const { return symbols["item_space"].getSize(); }

protected:
    GameWidget(RtAgent& owner, const std::string& layoutKey, UIBase& father);
};
