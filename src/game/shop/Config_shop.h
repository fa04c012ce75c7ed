#pragma once

#include <string>
#include <vector>

#include "game/profile/Templates.h"

// Something that the shop sells.
struct ShopItem {
    static constexpr const char* path = "data.templateData.shopItem.shopItem_";
    explicit ShopItem(const Record& record);

    std::string id, name;
    Price price;
    double num = 0;     // what one purchase gives
    std::string source; // the drop that pays it, or the voice pack
    TextureRecord iconBg, icon, text;
};

namespace Config_shop {
const ShopItem& getGoodsData(const std::string& shopId);
std::vector<std::string> getTalkPackIDList();
// Prices that no goods carry: {price}, a list of rows {currency, amount}; empty for an unknown id.
const Record& getOtherData(const std::string& shopId);
// A confirm dialog's template with the price that its link to the shop names.
Record getFrameDialogData(const std::string& dialogID);
// Whether the player has that much; who hasn't, is told.
bool canPay(const Price& price);
// Takes over what the reply to a purchase carries: the parts, and the totals.
void afterBuyUpdate(const Record& data);
} // namespace Config_shop
