#include "game/shop/Config_shop.h"

#include "game/cue/Net_equip.h"
#include "game/profile/UserInfo.h"
#include "shell/Config_dialog.h"
#include "shell/Dialog_pushTips.h"

ShopItem::ShopItem(const Record& record) {
    const Record &basic = record["basicData"], &goods = record["goodsData"], &texture = record["textureData"];
    id = basic["id"].text();
    name = basic["name"].text();
    price = basic["price"];
    num = goods["num"].number();
    source = goods["item"][1][1].text();
    iconBg = TextureRecord(texture["iconBg"]);
    icon = TextureRecord(texture["icon"]);
    text = TextureRecord(texture["text"]);
}

namespace Config_shop {

const ShopItem& getGoodsData(const std::string& shopId) {
    return templateOf<ShopItem>(shopId);
}

std::vector<std::string> getTalkPackIDList() {
    return readIdList("data.templateData.global.idIndex.shopItemTalk");
}

const Record& getOtherData(const std::string& shopId) {
    return GameConfig::readTemplate("data.templateData.global.shop")[shopId];
}

Record getFrameDialogData(const std::string& dialogID) {
    Record dialog = Config_dialog::getFrameDialogData(dialogID);
    dialog.at("basicData").set("price", getOtherData(dialog["linkData"]["shopId"][1][1].text())["price"]);
    return dialog;
}

bool canPay(const Price& price) {
    const bool chips = price.currency == "chip";
    const UserInfo& user = the<UserInfo>();
    if ((chips ? user.getChip() : user.getGem()) >= price.amount) return true;
    toast(chips ? toasts::noChips : toasts::noGems);
    return false;
}

void afterBuyUpdate(const Record& data) {
    the<Net_equip>().refreshEquipList(data);
    the<UserInfo>().updateUserInfo(data);
}

} // namespace Config_shop
