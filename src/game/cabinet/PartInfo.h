#pragma once

#include <memory>
#include <string>

#include "game/cue/Equip.h"
#include "toolkit/gameui/gameui.h"

// Name, description, picture and bonuses of a part, on the controls of a screen: "create" has them as
// txt_create_equip_name and so on.
class PartInfo {
public:
    PartInfo(gameui::Symbols symbols, const std::string& screen)
        : symbols_(std::move(symbols)), name_(screen + "_equip_") {}
    void show(const Equip& part, RtAgent& agent);

private:
    gameui::Symbols symbols_;
    const std::string name_;
    std::shared_ptr<Picture> picture_;
};
