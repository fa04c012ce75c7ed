#pragma once

#include "toolkit/gameui/UIBase.h"

namespace gameui {

// A picture, or a sprite sheet's animation.
class Sprite : public UIBase {
public:
    using UIBase::UIBase;
    void toNode(const Selectors& selectors, RtAgent& agent) override;
    bool changeAction(std::string_view action);
};

} // namespace gameui
