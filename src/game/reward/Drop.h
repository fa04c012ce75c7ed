#pragma once

#include <string>
#include <vector>

#include "game/profile/Templates.h"
#include "host/Geometry.h"

// A reward before it is won, as slots and cards show it. What the player gets is the server's to draw.
struct Drop {
    static constexpr const char* path = "data.templateData.dropTable.dropTable_";
    explicit Drop(const Record& record);

    std::string id, name;
    TextureRecord icon, iconBg;
    bool isCurrency = false; // an amount, not a part
    double num = 1;          // the amount to show
    std::string tips;        // for the bubble, with the amount filled in
    Size tipsSize;
};

// What a task or a level pays, from its rows {rewardId}.
std::vector<const Drop*> dropsOf(const Record& rewards);
