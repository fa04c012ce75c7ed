#include "game/cabinet/EquipBtn.h"

#include <array>

#include "shell/aniCacher.h"

namespace {

constexpr const char* sheet = "res://ani/asset/system/cue/spi/cue_system_01.plist";
const std::array<Color, 6> qualityColors = {Color{},
                                            Color{},
                                            Color{0, 1, 6 / 255.0},
                                            Color{0, 156 / 255.0, 1},
                                            Color{205 / 255.0, 0, 1},
                                            Color{1, 138 / 255.0, 0}};

} // namespace

EquipBtn::EquipBtn(RtAgent& owner, UIBase& father, int slot, const Equip& part)
    : GameWidget(owner, "slt_equipBtn", father), slot_(slot) {
    updateEquip(part);
}

void EquipBtn::updateEquip(const Equip& part) {
    for (auto& picture : pictures_) picture->remove();
    pictures_.clear();
    auto show = [&](const char* place, const std::string& frame) {
        pictures_.push_back(
            newSpriteWith(*symbols[place].getNode(), rtAgent, aniCacher::getAni(sheet), frame));
    };
    const std::string number = std::to_string(slot_);
    show("cont_equipBtn_quality", "img_cue_equip_qualityedge.png");
    pictures_.back()->color = qualityColors.at(part.quality);
    show("cont_equipBtn_icon", "icon_cue_equip_part_" + number + ".png");
    show("cont_equipBtn_text", "text_cue_equip_part_" + number + ".png");
}

void EquipBtn::showNewEquipAction(bool shown) {
    hint_.reset();
    if (!shown) return;
    hint_ = own<Action_guideCuePart>(symbols["cont_equipBtn_act_cue_partFX"]);
    hint_->showTips();
}
