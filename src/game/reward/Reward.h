#pragma once

#include <string>

#include "game/profile/Templates.h"

// What the server has granted: an amount, a part, or VIP days.
struct Reward {
    Reward(const Record& row, const Record& item); // the row, and the template of its item

    std::string itemID, dropID, type;
    double num = 0;
    bool isCurrency = false;

    std::string name, tips; // tips: with the amount filled in
    TextureRecord icon, iconBg;
};
