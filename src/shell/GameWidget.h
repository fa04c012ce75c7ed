#pragma once

#include <string>

#include "shell/GameLayout.h"
#include "toolkit/gameui/ItemPanel.h"

// A reusable part of a screen: a title bar, a player card, a list item. It lives under a father widget of its
// owner, which removes it.
class GameWidget : public GameLayout, public gameui::ListItem {
public:
    // The size of the layout's "item_space", by which owners lay out rows and grids.
    Size getSize() const override { return symbols["item_space"].getSize(); }
    void placeAt(double x, double y) override { setPosition(x, y); }

protected:
    GameWidget(RtAgent& owner, const std::string& layoutKey, UIBase& father);
    // Without a father: above everything that is there, for the owner to place on the screen.
    GameWidget(RtAgent& owner, const std::string& layoutKey);

private:
    void build(UIBase* father);
};
