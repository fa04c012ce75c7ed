#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/profile/Templates.h"
#include "host/Own.h"
#include "host/Pictures.h"
#include "toolkit/gameui/Symbols.h"

// What a pool table looks like.
struct TableSkin {
    static constexpr const char* path = "data.templateData.table.table_";
    explicit TableSkin(const Record& record) : battle(record["textureData"]["battle"]) {}
    TextureRecord battle; // up to twelve frames of a sheet
};

// Dresses the table, and shows the break area while the cue ball is placed there.
class Logic_gameTable : public Removable {
public:
    Logic_gameTable(RtAgent& owner, const gameui::Symbols& symbols)
        : agent_(owner, "table"), symbols_(symbols) {}
    void remove() override { agent_.remove(); }

    void setTable(const std::string& tableID) { setTable(templateOf<TableSkin>(tableID)); } // "10601001"
    void setTable(const TableSkin& skin);
    void freeAreaShow();
    void freeAreaHide();

private:
    RtAgent agent_;
    gameui::Symbols symbols_;
    std::vector<NodePtr> skin_;
    bool isShow_ = false;
    Timer fade_;
};
