#include "game/shop/shopCells.h"

#include "game/profile/Config_talk.h"
#include "game/profile/UserInfo.h"
#include "shell/GameAudio.h"
#include "shell/publicFuncs.h"

void ShopCell::showPrice(const std::string& kind, const Price& price) {
    symbols.label("fnt_shopHotsale" + kind + "_price").setText(price.amount);
    auto currency = publicFuncs::createOneImgWithPlist(
        rtAgent, symbols["cont_shopHotsale" + kind + "_price_icon"],
        "res://ani/asset/general/spi/general_01.plist", "icon_asset_" + price.currency + "_01.png");
    if (price.currency == "chip") currency->setScale(0.72);
}

Widget_shopMonthCard::Widget_shopMonthCard(RtAgent& owner, UIBase& father, const ShopItem& item)
    : ShopCell(owner, "slt_shopHotsaleCard", father) {
    showPrice("Card", item.price);
    item.icon.create(*symbols["cont_shopHotsaleCard_icon"].getNode(), rtAgent);
    listeners_ += selectors.listen("btn_slt_shopHotsaleCard_bg_os_evTapped", [this] { evBuy(); });
}

Widget_shopGoods::Widget_shopGoods(RtAgent& owner, UIBase& father, const ShopItem& item, Kind kind)
    : ShopCell(owner, kind == Kind::mid ? "slt_shopHotsaleCoin" : "slt_shopHotsaleSkill", father),
      kind_(kind == Kind::mid ? "Coin" : "Skill") {
    symbols.label("txt_shopHotsale" + kind_).setText(item.name);
    symbols.label("fnt_shopHotsale" + kind_ + "_num").setText("x" + numberText(item.num));
    showPrice(kind_, item.price);
    DisplayNode& place = *symbols["cont_shopHotsale" + kind_ + "_icon"].getNode();
    item.iconBg.create(place, rtAgent);
    item.icon.create(place, rtAgent);
    const std::string button = "btn_slt_shopHotsale" + kind_ + "_bg_os";
    listeners_ += selectors.listen(button + "_evTapped", [this] { evBuy(); });
}

void Widget_shopGoods::setHavedBuy() {
    symbols["s9_shopHotsaleSkill_name_shadow"].hide();
    symbols["txt_shopHotsale" + kind_].hide();
    symbols["fnt_shopHotsale" + kind_ + "_num"].hide();
    symbols["s9_shopHotsale" + kind_ + "_price"].hide();
    symbols["s9_shopHotsale" + kind_ + "_get_bg"].show();
}

Widget_shopTalkPack::Widget_shopTalkPack(RtAgent& owner, UIBase& father, const ShopItem& item)
    : ShopCell(owner, "slt_shopTalk", father) {
    symbols.label("txt_shopTalk_desc").setText(Config_talk::getTalkPackData(item.source).desc);
    symbols.label("fnt_shopTalk_price").setText("x" + numberText(item.price.amount));
    item.text.create(*symbols["nod_shopTalk_city"].getNode(), rtAgent);
    if (the<UserInfo>().checkHavedTalkPack(item.source)) setHavedBuy();
    listeners_ += selectors.listen("btn_shopTalk_evTapped", [this, pack = item.source] { preview(pack); });
    listeners_ += selectors.listen("btn_shopTalk_get_evTapped", [this] { evBuy(); });
}

void Widget_shopTalkPack::setHavedBuy() {
    symbols["btn_shopTalk_get"].hide();
    symbols["spi_shopTalk_geted"].show();
}

void Widget_shopTalkPack::preview(const std::string& talkPack) {
    const std::vector<std::string>& lines = Config_talk::getTalkPackData(talkPack).talkData;
    if (lines.empty()) return;
    line_ = line_ < lines.size() ? line_ + 1 : 1;
    the<GameAudio>().playMusicOnce(rtAgent, Config_talk::getSoundData(lines[line_ - 1]).sound);
}
