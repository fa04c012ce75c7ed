#include "game/table/Logic_gameTable.h"

#include "toolkit/effects/transition.h"

namespace {
constexpr const char* places[] = {
    "cont_tableGame_1",      "cont_tableGame_2",      "cont_tableGame_3",        "cont_tableGame_4",
    "cont_tableGame_top_1",  "cont_tableGame_top_2",  "cont_tableGame_bottom_1", "cont_tableGame_bottom_2",
    "cont_tableGame_left_1", "cont_tableGame_left_2", "cont_tableGame_right_1",  "cont_tableGame_right_2"};
constexpr double fadeTime = 0.5;
} // namespace

void Logic_gameTable::setTable(const TableSkin& skin) {
    for (const NodePtr& piece : std::exchange(skin_, {})) piece->remove();
    const TextureRecord& battle = skin.battle;
    for (size_t i = 0; i < battle.sprite.size() && i < std::size(places); ++i)
        if (auto piece = battle.create(*symbols_[places[i]].getNode(), agent_, i + 1)) skin_.push_back(piece);
    symbols_["cut_tableGame_halo"].addCut();
}

void Logic_gameTable::freeAreaShow() {
    fade_.cancel();
    UIBase& area = symbols_["color_tableGame_start"];
    if (!std::exchange(isShow_, true)) area.setAlpha(0);
    area.show();
    fade_ = transition::interpolationTransition(agent_, area, fadeTime, {}, {.alpha = 1});
}

void Logic_gameTable::freeAreaHide() {
    fade_.cancel();
    if (!isShow_) return;
    UIBase& area = symbols_["color_tableGame_start"];
    fade_ = transition::interpolationTransition(agent_, area, fadeTime, {}, {.alpha = 0}, [this, &area] {
        isShow_ = false;
        area.hide();
    });
}
